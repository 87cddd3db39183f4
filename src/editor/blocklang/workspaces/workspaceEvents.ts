import { SimpleEmitter } from '#base/simpleEmitter.ts'
import type { ProcedureParam } from '#blocks/tamber.ts'

/** What is told of the blocks beside the library's own events. */
interface WorkspaceEvents {
  STOP_WARNING_ANIMATION: undefined
  /** The calls of a function can or can't run now; those that want a value need a return in it. */
  PROCEDURE_UPDATE_DISABLED: {
    procName: string
    callDisabled: boolean
    callreturnDisabled: boolean
  }
  PROCEDURE_UPDATE_PARAM: {
    type: 'increase' | 'decrease'
    procName: string
    changeValue: ProcedureParam
  }
  PROCEDURE_UPDATE_NAME: { oldName: string; newName: string }
}

export const workspaceEventBus = new SimpleEmitter()

export const emitWorkspaceEvent = <Name extends keyof WorkspaceEvents>(
  name: Name,
  payload: WorkspaceEvents[Name],
): void => workspaceEventBus.emit(name, payload)
