/** For states that can't be, unless the library itself is at fault. */
export function assert(condition: unknown, message?: string): asserts condition {
  if (!condition) fail(message)
}

export function fail(message = 'The library is in a state that can not be.'): never {
  throw new Error(message)
}
