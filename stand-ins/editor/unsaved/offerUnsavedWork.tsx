import { isDeepEqual } from '#base/deepValues.ts'
import { mapValues, omit } from '#base/records.ts'
import { describeProject, editorStore, workspaceManager } from '#editor/editor.ts'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'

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

import './lostWorks.css'

/** Asks once whether people go on with what was lost of the page's work or, in a new one, of works never saved. */
export async function offerUnsavedWork(): Promise<void> {
  const windowStorage = getWindowStorage()
  const pageBefore = windowStorage.getItem('pageId')
  windowStorage.setItem('pageId', ownPageId)
  await whenFree()
  const projectId = findWorkId() ?? undefined
  const works = (await listUnsavedWorks()).filter((work) => work.projectId === projectId)
  if (!works.length) return
  const elsewhere = await findWorksElsewhere()
  await whenFree()
  const known = works.filter(({ pageId }) => !elsewhere.has(pageId) && pageId !== ownPageId)
  const lost = known.filter((work) => !isOpenAlready(work))
  await Promise.all(known.filter((work) => !lost.includes(work)).map(removeWork))
  // After a crash all windows come back at once, each to its own work.
  const own = lost.filter(({ pageId }) => pageId === pageBefore)
  const [first, ...others] = own.length ? own : lost
  if (others.length) offerSeveral(lost)
  else if (first) offer(first)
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

/** Where several people have one tablet, each finds his own. */
function offerSeveral(works: readonly UnsavedWork[]): void {
  ask({
    title: '还有几份作品没有保存，要打开哪一份？',
    content: (
      <div className="lost-works">
        {works.map((work) => (
          <ToviButton key={work.pageId} onClick={() => offer(work)}>
            <span>{titleOf(work)}</span>
            <time>{timeFormat.format(work.keptAt)}</time>
          </ToviButton>
        ))}
      </div>
    ),
    cancelText: '先留着',
    confirmBtnVisible: false,
  })
}

/** Who presses sooner has meant something else on the page. */
const READING_MS = 500

function offer(work: UnsavedWork): void {
  worksHere.add(work.pageId)
  // Friends may have gone on: nobody puts an old state in the place of theirs.
  const isCopy = Boolean(editorStore.getState().oTState.collWorkId)
  const askedAt = performance.now()
  const onceRead = (answer: () => void) => () =>
    performance.now() - askedAt < READING_MS ? ask(question) : answer()
  const question: Parameters<typeof ask>[0] = {
    ...wordOffer(work, isCopy),
    content: timeFormat.format(work.keptAt),
    onConfirm: () => void openInstead(() => tryToOpen(() => openUnsavedWork(work, isCopy))),
    // It may be somebody else's.
    cancelText: '先留着',
    onCancel: onceRead(() => void worksHere.delete(work.pageId)),
    denyText: '丢掉',
    onDeny: onceRead(() => void removeWork(work)),
  }
  ask(question)
}

const titleOf = ({ project }: UnsavedWork) => (JSON.parse(project) as Project).title

function wordOffer(work: UnsavedWork, isCopy: boolean) {
  const title = titleOf(work)
  if (isCopy) {
    return { title: `“${title}”上次的改动还没有同步，要打开成副本吗？`, allowText: '打开副本' }
  }
  if (work.projectId) {
    return { title: `“${title}”上次的改动还没有保存，要接着做吗？`, allowText: '接着做' }
  }
  // The page may show a file of the same name.
  return { title: `还有一个作品“${title}”没有保存，要打开它吗？`, allowText: '打开' }
}
