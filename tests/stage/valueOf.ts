import type { StageResult } from '#stage/stageResult.ts'

/** What the stage has made; fails the test where it couldn't. */
export function valueOf<Value>(result: StageResult<Value>): Value {
  if (result.is_error(result.value)) throw new Error(result.value.error.message)
  return result.value
}
