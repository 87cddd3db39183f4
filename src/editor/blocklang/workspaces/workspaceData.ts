import { type BaseEvent, type I, ProcedureManager } from '#blocks/tamber.ts'

import { emitWorkspaceEvent } from './workspaceEvents.ts'

/** How far the blocks are scrolled, in pixels. */
interface WorkspaceOffset {
  x: number
  y: number
}

/** The blocks of one screen as they are saved. */
export interface WorkspaceRecord {
  screenId: string
  workspaceJson: I.WorkspaceJson
  workspaceOffset: WorkspaceOffset
}

/** By screen. Projects keep it under the key "tamber". */
export type WorkspacesRecord = Record<string, WorkspaceRecord>

export type NewWorkspace = Partial<WorkspaceRecord> & { screenId: string }

/** The blocks of one screen, shown or not, with their functions and their own undo. */
export class WorkspaceData {
  readonly #screenId: string
  #json: I.WorkspaceJson
  #offset: WorkspaceOffset
  /** The page's workspace works on these very lists while it shows the screen. */
  readonly #undoStack: BaseEvent[] = []
  readonly #redoStack: BaseEvent[] = []
  readonly #procedures = createProcedureManager()

  constructor({ screenId, workspaceJson, workspaceOffset = { x: 0, y: 0 } }: NewWorkspace) {
    this.#screenId = screenId
    this.#json = workspaceJson ?? { blocks: {}, connections: {}, comments: {} }
    this.#offset = workspaceOffset
    try {
      this.#procedures.load_from_json(this.#json, false)
    } catch (error) {
      // One bad function must not keep the whole project closed.
      console.error(error)
    }
  }

  getScreenId(): string {
    return this.#screenId
  }
  getWorkspaceJson(): I.WorkspaceJson {
    return this.#json
  }
  /** Leaves the functions as they are. */
  setWorkspaceJson(json: I.WorkspaceJson): void {
    this.#json = json
  }
  getWorkspaceOffset(): WorkspaceOffset {
    return this.#offset
  }
  setWorkspaceOffset(offset: WorkspaceOffset): void {
    this.#offset = offset
  }
  getUndoStack(): BaseEvent[] {
    return this.#undoStack
  }
  getRedoStack(): BaseEvent[] {
    return this.#redoStack
  }
  getProcedureManager(): ProcedureManager {
    return this.#procedures
  }
  toRecord(): WorkspaceRecord {
    return {
      screenId: this.#screenId,
      workspaceJson: this.#json,
      workspaceOffset: this.#offset,
    }
  }
}

export const createProcedureManager = (): ProcedureManager =>
  new ProcedureManager(
    (procName, callDisabled, callreturnDisabled) =>
      emitWorkspaceEvent('PROCEDURE_UPDATE_DISABLED', {
        procName,
        callDisabled,
        callreturnDisabled,
      }),
    (type, procName, changeValue) =>
      emitWorkspaceEvent('PROCEDURE_UPDATE_PARAM', { type, procName, changeValue }),
    (oldName, newName) => emitWorkspaceEvent('PROCEDURE_UPDATE_NAME', { oldName, newName }),
  )

/** By screen, in the order in which they were added. */
export const workspaces = new Map<string, WorkspaceData>()
