import { Tamber, type WorkspaceSvg } from '#blocks/tamber.ts'

let editorWorkspace: WorkspaceSvg | undefined

/**
 * The workspace that shows the screens, while it is on the page. The library's main workspace is the one that
 * was made or pressed last: a page may have others, as in its help.
 */
export function getEditorWorkspace(): WorkspaceSvg | undefined {
  const workspace = editorWorkspace ?? Tamber.mainWorkspace
  return workspace?.rendered ? workspace : undefined
}

export function setEditorWorkspace(workspace: WorkspaceSvg): void {
  editorWorkspace = workspace
}
