import { Tamber, type WorkspaceSvg } from '#blocks/tamber.ts'

import { buildRest } from './restOfBlocks.ts'

let editorWorkspace: WorkspaceSvg | undefined

/** The workspace that shows the screens, while it is on the page, with all blocks of its screen. */
export function getEditorWorkspace(): WorkspaceSvg | undefined {
  buildRest()
  return findEditorWorkspace()
}

/**
 * For those who ask for no blocks: some may still be missing. The library's main workspace is the one that was
 * made or pressed last, and a page may have others, as in its help.
 */
export function findEditorWorkspace(): WorkspaceSvg | undefined {
  const workspace = editorWorkspace ?? Tamber.mainWorkspace
  return workspace?.rendered ? workspace : undefined
}

export function setEditorWorkspace(workspace: WorkspaceSvg): void {
  editorWorkspace = workspace
}
