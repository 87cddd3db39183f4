/** A failure that is reported to the caller as a value. */
export class StageError {
  static log_enabled = false

  /** For every later error of the page, of all its stages. */
  static set_log_enabled(flag: boolean): void {
    StageError.log_enabled = flag
  }

  readonly type = 'error_msg'
  readonly error: { message: string }

  constructor(message: string) {
    this.error = { message }
    if (StageError.log_enabled) console.error(message)
  }
}

/** What a getter that can fail returns: callers test `result.is_error(result.value)`. */
export class StageResult<Value> {
  static success<Value>(value: Value): StageResult<Value> {
    return new StageResult<Value>(value)
  }

  static error(message: string): StageResult<never> {
    return new StageResult<never>(new StageError(message))
  }

  readonly value: Value | StageError

  private constructor(value: Value | StageError) {
    this.value = value
  }

  is_error(value: unknown): value is StageError {
    return (value as StageError | undefined | null)?.type === 'error_msg'
  }
}
