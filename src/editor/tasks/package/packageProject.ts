import { projectOpenings } from '#editor/project/projectTurns.ts'
import {
  asyncUpdateProjectPackageProgress,
  openSignInDialog,
  setPackageProjectProgress,
  setProjectPackageTaskLabel,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectUserInfo } from '#editor/store/selectors.ts'
import { startAppBuild } from '#editor/tasks/backend/appBuilds.ts'
import { uploadMissingResources } from '#editor/tasks/uploads/uploadWorkResources.ts'

import { FAILED, reportWorkPack } from './buildApp.ts'
import {
  getCloudDbIds,
  getStorageDictIds,
  migrateProjectCloudDbs,
  publishStorageDicts,
} from './cloudCopies.ts'
import { generatePlayerData, requireProgramRules } from './playerData.ts'

/** Asks for a phone app of the work. What it needs of the project is read before the first long wait. */
export async function packageProjectTask(): Promise<void> {
  const { packageInfo } = editorStore.getState().project
  const [dictIds, databaseIds] = [getStorageDictIds(), getCloudDbIds()]
  const isProjectGone = projectOpenings.follow()
  try {
    await requireProgramRules()
    await uploadMissingResources()
    const work = await generatePlayerData(false, false, isProjectGone)
    if (!work) return
    if (!selectUserInfo(editorStore.getState())) {
      dispatchEditorAction(openSignInDialog())
      return
    }
    const { pack_label } = await startAppBuild(packageInfo, work)
    if (!isProjectGone()) {
      dispatchEditorAction(setProjectPackageTaskLabel(pack_label))
      dispatchEditorAction(asyncUpdateProjectPackageProgress())
    }
    publishStorageDicts(dictIds, work.id!)
    await migrateProjectCloudDbs(databaseIds)
  } catch (error) {
    console.error(error)
    if (isProjectGone()) return
    dispatchEditorAction(setPackageProjectProgress(FAILED))
    reportWorkPack((error as Error).message)
  }
}
