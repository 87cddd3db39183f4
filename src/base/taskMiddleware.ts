import type { Middleware } from 'redux'

/** Handles its own failures: nobody waits for it. */
export type Task = (action: never) => unknown

/** A task runs at once, after the reducers: up to its first wait before `dispatch` returns. */
export const createTaskMiddleware =
  (tasks: ReadonlyMap<string, Task>): Middleware =>
  () =>
  (next) =>
  (action) => {
    const result = next(action)
    void tasks.get((action as { type: string }).type)?.(action as never)
    return result
  }
