import { isDeepEqual } from '#base/deepValues.ts'
import { mapValues, omit } from '#base/records.ts'
import { describeProject, editorStore, workspaceManager } from '#editor/editor.ts'

import { ask } from '../notices/tellUser.ts'
import { timeFormat } from '../versions/VersionLook.tsx'
import { getWindowStorage } from '../windowStorage.ts'
import { openInstead } from '../work/openInstead.ts'
import { findWorkId, tryToOpen } from '../work/openWork.ts'
import { openUnsavedWork } from './openUnsavedWork.ts'
import { findWorksElsewhere, worksHere } from './otherPages.ts'
import {
  listUnsavedWorks,
  ownPageId,
  type Project,
  removeWork,
  type UnsavedWork,
} from './unsavedWorks.ts'

/**
 * Asks whether people go on with what was lost of the page's work or, in a new one, of a work never saved. Where several
 * have one tablet, that may be somebody else's: who leaves it for him is asked about the next one.
 */
export async function offerUnsavedWork(): Promise<void> {
  const windowStorage = getWindowStorage()
  const pageBefore = windowStorage.getItem('pageId')
  windowStorage.setItem('pageId', ownPageId)
  const seen = new Set([ownPageId])
  while (true) {
    const lost = (await findLostWorks()).filter(({ pageId }) => !seen.has(pageId))
    // After a crash all windows come back at once, each to its own work.
    const work = lost.find(({ pageId }) => pageId === pageBefore) ?? lost[0]
    if (!work) return
    seen.add(work.pageId)
    if (isOpenAlready(work)) await removeWork(work)
    else await offer(work)
  }
}

async function findLostWorks(): Promise<UnsavedWork[]> {
  await whenFree()
  const projectId = findWorkId() ?? undefined
  const works = (await listUnsavedWorks()).filter((work) => work.projectId === projectId)
  if (!works.length) return []
  const elsewhere = await findWorksElsewhere()
  await whenFree()
  return works.filter(({ pageId }) => !elsewhere.has(pageId))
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

/** Done when people leave the work where it is. */
const offer = (work: UnsavedWork): Promise<void> =>
  new Promise((leave) => {
    worksHere.add(work.pageId)
    // Friends may have gone on: nobody puts an old state in the place of theirs.
    const isCopy = Boolean(editorStore.getState().oTState.collWorkId)
    const askedAt = performance.now()
    const onceRead = (answer: () => void) => () =>
      performance.now() - askedAt < READING_MS ? ask(question) : answer()
    const question: Parameters<typeof ask>[0] = {
      ...wordOffer(work, isCopy),
      // Most works that were never saved have the same name.
      content: timeFormat.format(work.keptAt),
      onConfirm: () => void openInstead(() => tryToOpen(() => openUnsavedWork(work, isCopy))),
      cancelText: '先留着',
      onCancel: onceRead(() => {
        worksHere.delete(work.pageId)
        leave()
      }),
      denyText: '丢掉',
      onDeny: onceRead(() => void removeWork(work)),
    }
    ask(question)
  })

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
