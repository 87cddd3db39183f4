/** The connection to those who edit the same work. There is none yet. */
export const coEditSession = {
  disconnect(): void {},
}
