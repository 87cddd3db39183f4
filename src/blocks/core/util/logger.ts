/** Each is also the name of the console's channel. */
export const LogLevel = { DEBUG: 'debug', INFO: 'info', WARN: 'warn', ERROR: 'error' } as const
type LogLevel = (typeof LogLevel)[keyof typeof LogLevel]

export const makeLogger =
  (prefix: string) =>
  (level: LogLevel, message: unknown, datum: unknown): void =>
    console[level](`${prefix} ${level}:`, message, datum)
