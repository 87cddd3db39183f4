import { SimpleEmitter } from '#base/simpleEmitter.ts'
import type { ProcedureParam } from '#blocks/tamber.ts'

/** Pages know the events by these numbers. The first six are for their own use: nothing here sends them. */
export const WorkspaceEvent = {
  FLYOUT_CHANGE: 0,
  COMMON_BLOCKS: 1,
  WORKSPACE_SCALE_CHANGE: 2,
  DELETE_BLOCK: 3,
  SELECT_WIDGET_CATEGORY: 4,
  LINT_ERROR: 5,
  STOP_WARNING_ANIMATION: 6,
  PROCEDURE_UPDATE_DISABLED: 7,
  PROCEDURE_UPDATE_PARAM: 8,
  PROCEDURE_UPDATE_NAME: 9,
} as const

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
): void => workspaceEventBus.emit(WorkspaceEvent[name], payload)
