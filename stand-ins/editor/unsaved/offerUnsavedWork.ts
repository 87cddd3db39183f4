import { isDeepEqual } from '#base/deepValues.ts'
import { mapValues, omit } from '#base/records.ts'
import { describeProject, editorStore, workspaceManager } from '#editor/editor.ts'

import { ask } from '../notices/tellUser.ts'
import { getWindowStorage } from '../windowStorage.ts'
import { findWorkId, tryToOpen } from '../work/openWork.ts'
import { openUnsavedWork } from './openUnsavedWork.ts'
import { findWorksElsewhere, takeWork } from './otherPages.ts'
import {
  listUnsavedWorks,
  ownPageId,
  type Project,
  removeWork,
  type UnsavedWork,
} from './unsavedWorks.ts'

/** Asks once whether people go on with what was lost of the page's work or, in a new one, of a work never saved. */
export async function offerUnsavedWork(): Promise<void> {
  const windowStorage = getWindowStorage()
  const pageBefore = windowStorage.getItem('pageId')
  windowStorage.setItem('pageId', ownPageId)
  const projectId = findWorkId() ?? undefined
  await whenFree()
  const works = (await listUnsavedWorks()).filter((work) => work.projectId === projectId)
  if (!works.length) return
  const elsewhere = await findWorksElsewhere()
  await whenFree()
  const lost = works.filter(({ pageId }) => !elsewhere.has(pageId) && pageId !== ownPageId)
  // After a crash all windows come back at once, each to its own work.
  const own = lost.filter(({ pageId }) => pageId === pageBefore)
  for (const work of new Set([...own, ...lost])) {
    if (!isOpenAlready(work)) return offer(work)
    await removeWork(work)
  }
}

/** When the work is open, and no question waits for its answer. */
const whenFree = () =>
  new Promise<void>((resolve) => {
    const check = () => {
      const { isProjectFinishedOpen, confirmDialogInfo } = editorStore.getState().common
      if (!isProjectFinishedOpen || confirmDialogInfo.visible) return
      end()
      resolve()
    }
    const end = editorStore.subscribe(check)
    check()
  })

/** The answer to a save may have got lost, or somebody has taken back all that he had done. */
function isOpenAlready({ project, parts }: UnsavedWork): boolean {
  const screens = Object.entries(workspaceManager.getWorkspacesRecord())
  return (
    isDeepEqual(contentOf(project), contentOf(JSON.stringify(describeProject()))) &&
    screens.every(([id, { workspaceJson }]) => isDeepEqual(parts.get(id), workspaceJson))
  )
}

/** Without what a save or an upload adds. */
function contentOf(text: string): unknown[] {
  const project = JSON.parse(text) as Project
  const { imageFileList, soundFileList, iconFileList } = project
  return [
    project.title,
    mapValues(project.screens, (screen) => omit({ ...screen }, ['snapshot'])),
    [...imageFileList, ...soundFileList, ...iconFileList].map(({ id }) => id),
    [project.globalVariableList, project.globalArrayList, project.globalObjectList],
    project.globalWidgets,
  ]
}

/** Who presses sooner has meant something else on the page. */
const READING_MS = 500

function offer(work: UnsavedWork, askedAt = performance.now()): void {
  takeWork(work.pageId)
  // Friends may have gone on: nobody puts an old state in the place of theirs.
  const isCopy = Boolean(editorStore.getState().oTState.collWorkId)
  ask({
    ...wordOffer(work, isCopy),
    onConfirm: () => void tryToOpen(() => openUnsavedWork(work, isCopy)),
    denyText: '不要了',
    onDeny: () =>
      performance.now() - askedAt < READING_MS ? offer(work, askedAt) : void removeWork(work),
    // Escape is no answer.
    cancelBtnVisible: false,
  })
}

function wordOffer({ project, projectId }: UnsavedWork, isCopy: boolean) {
  const { title } = JSON.parse(project) as Project
  if (isCopy) {
    return { title: `“${title}”上次的改动还没有同步，要打开成副本吗？`, allowText: '打开副本' }
  }
  if (projectId) {
    return { title: `“${title}”上次的改动还没有保存，要接着做吗？`, allowText: '接着做' }
  }
  // The page may show a file of the same name.
  return { title: `还有一个作品“${title}”没有保存，要打开它吗？`, allowText: '打开' }
}
