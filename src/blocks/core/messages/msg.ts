/** The live texts: changing the language or adding blocks writes into it. */
export const Msg: Record<string, string | undefined> = Object.create(null)
