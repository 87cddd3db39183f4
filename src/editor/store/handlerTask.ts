interface TaskAction {
  type: string
  payload?: unknown
  resolve?: (result: unknown) => void
  reject?: (error: unknown) => void
}

/** Takes a group of actions, whole. The compiler finds a missing type and a wrong payload. */
export type TaskHandlers<Tasks, Type extends keyof Tasks = keyof Tasks> = {
  [Each in Type]: (action: { payload: Tasks[Each] }) => unknown
}

/** An awaited sender hears how it went; all other failures go to the console. */
export const createHandlerTask =
  (handlers: Readonly<Record<string, (action: never) => unknown>>) =>
  async (action: TaskAction): Promise<unknown> => {
    const handle = handlers[action.type]
    if (!handle) return undefined
    const isAwaited = 'resolve' in action && 'reject' in action
    try {
      const result = await handle(action as never)
      if (!isAwaited) return undefined
      action.resolve!(result)
      return result
    } catch (error) {
      if (!isAwaited) return console.error(error)
      try {
        return action.reject!(error)
      } catch (failure) {
        return console.error(failure)
      }
    }
  }
