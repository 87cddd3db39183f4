// A whole editor without a page, whose user also saves the work and goes back to earlier versions.
import { serializeScreen } from '#editor/project/savedScreens.ts'

import { act, getProject } from '../editor/coedit/sharingEditor.ts'

export { restoreVersion } from '../../stand-ins/editor/versions/restoreVersion.ts'
export { saveWork } from '../../stand-ins/editor/work/saveWork.ts'
export * from '../editor/coedit/sharingEditor.ts'

export function openSharedProject(userId: number): void {
  act('SET_USER_INFO', { id: userId, nickname: String(userId) })
  act('REPLACE_PROJECT_ID', { projectId: '1' })
  act('SET_COLL_WORK_ID', { id: '1' })
}

/** The ids of screens and widgets, each with what it goes with: its screen, and the widget around it. */
export function listThings(): Map<string, string[]> {
  const things = new Map<string, string[]>()
  for (const id of getProject().globalWidgetIds) things.set(id, [])
  for (const screen of getProject().screens) {
    things.set(screen.id, [])
    for (const { id, parentId = '' } of Object.values(serializeScreen(screen).widgets)) {
      things.set(id, [screen.id, parentId])
    }
  }
  return things
}
