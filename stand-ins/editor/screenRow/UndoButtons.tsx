import { IconFont } from '#kit/IconFont.tsx'

import { useWorkspace } from '../blocks/useWorkspace.ts'

/** For blocks alone: what one does on the phone has no steps. */
export function UndoButtons() {
  const workspace = useWorkspace()
  return (
    <div className="undo">
      <button
        type="button"
        aria-label="撤销"
        disabled={!workspace?.get_undo_stack().length}
        onClick={() => workspace?.undo(false)}
      >
        <IconFont type="icon-page-undo" />
      </button>
      <button
        type="button"
        aria-label="重做"
        disabled={!workspace?.get_redo_stack().length}
        onClick={() => workspace?.undo(true)}
      >
        <IconFont type="icon-page-redo" />
      </button>
    </div>
  )
}
