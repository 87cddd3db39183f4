// Which blocks run at this moment: one stack for all coroutines of the program and for the log.
// This file imports next to nothing, since log, checks and guarded calls all need it.
import { pauseForPage } from './pageTurns.ts'

export interface BlockContext {
  blockId: string
  blockType: string
  screenId: string
}

/** The program holds this very list: it is changed in place and never replaced. */
export const contextStack: BlockContext[] = []

export function pushContext(context: BlockContext): void {
  contextStack.push(context)
}

export const popContext = (): BlockContext | undefined => contextStack.pop()

export const currentContext = (): BlockContext | null =>
  contextStack[contextStack.length - 1] ?? null

export const contextStackDepth = (): number => contextStack.length

/** Removes the context as soon as the function returns, even when its result is still to come. */
export function withContext<T>(body: () => T, context: BlockContext): T {
  contextStack.push(context)
  try {
    return body()
  } finally {
    contextStack.pop()
  }
}

/** Runs around every statement of a program: written without `await`, which would take twice the time. */
export function withContextAsync<T>(body: () => Promise<T> | T, context: BlockContext): Promise<T> {
  const pause = pauseForPage()
  return pause ? pause.then(() => runStatement(body, context)) : runStatement(body, context)
}

function runStatement<T>(body: () => Promise<T> | T, context: BlockContext): Promise<T> {
  contextStack.push(context)
  try {
    return Promise.resolve(body()).then(leave, leaveFailed)
  } catch (failure) {
    contextStack.pop()
    return Promise.reject(failure)
  }
}

// These two take the last context, whoever pushed it: coroutines interleave, and only the depth has to be right.
function leave<T>(result: T): T {
  contextStack.pop()
  return result
}

function leaveFailed(failure: unknown): never {
  contextStack.pop()
  throw failure
}
