import { contextStack } from './contextStack.ts'
import { emitEvent } from './eventBus.ts'
import { RUNTIME_LOG_TARGET } from './eventTargets.ts'
import { WidgetValidator } from './widgetValidator.ts'

export interface ProcedureCallInfo {
  functionName: string
  screenId: string
}

const MAX_STACK_DEPTH = 1000
const DEPTH_WITHOUT_PAUSE = 100
const OVERFLOW_MESSAGE = 'Maximum call stack size exceeded'

/** Calls a procedure of the program; endless recursion ends here, with one log record. */
export async function tryExecute<Args extends unknown[], T>(
  procedure: (...args: Args) => Promise<T> | T,
  call: ProcedureCallInfo,
  ...args: Args
): Promise<T> {
  try {
    if (contextStack.length > MAX_STACK_DEPTH) throw new Error(OVERFLOW_MESSAGE)
    // Compiled programs recurse on the native stack, which ends long before our own limit:
    // a pause lets it unwind.
    if (contextStack.length > DEPTH_WITHOUT_PAUSE) await Promise.resolve()
    return await procedure(...args)
  } catch (failure) {
    if (isNewFailure(failure) && isOverflow(failure)) {
      WidgetValidator.log({ type: 'error', messageId: 'overflowStack' })
      emitEvent('ERROR', RUNTIME_LOG_TARGET, { type: 'STACK_EXCEEDED', ...call })
    }
    throw failure
  }
}

/** Marks the failure, so that the calls further out pass it on in silence. */
function isNewFailure(failure: unknown): boolean {
  if (typeof failure !== 'object' || failure === null) return false
  const marked = failure as { handled?: boolean }
  if (marked.handled) return false
  try {
    marked.handled = true
  } catch {
    // A frozen failure can't carry the mark.
  }
  return true
}

function isOverflow(failure: unknown): boolean {
  const { message } = failure as { message?: unknown }
  return (
    typeof message === 'string' &&
    (message.startsWith(OVERFLOW_MESSAGE) || message.startsWith('too much recursion'))
  )
}
