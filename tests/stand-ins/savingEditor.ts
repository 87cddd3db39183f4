// A whole editor without a page, whose user also saves the work and goes back to earlier versions.
import { act } from '../editor/coedit/sharingEditor.ts'

export { restoreVersion } from '../../stand-ins/editor/versions/restoreVersion.ts'
export { saveWork } from '../../stand-ins/editor/work/saveWork.ts'
export * from '../editor/coedit/sharingEditor.ts'

export function openSharedProject(userId: number): void {
  act('SET_USER_INFO', { id: userId, nickname: String(userId) })
  act('REPLACE_PROJECT_ID', { projectId: '1' })
  act('SET_COLL_WORK_ID', { id: '1' })
}
