import { editorStore } from '#editor/editor.ts'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'

import { ask } from '../notices/tellUser.ts'
import { timeFormat } from '../versions/VersionLook.tsx'
import { getWindowStorage } from '../windowStorage.ts'
import { openInstead } from '../work/openInstead.ts'
import { findWorkId, tryToOpen } from '../work/openWork.ts'
import { findLostWorks } from './lostWorks.ts'
import { openUnsavedWork } from './openUnsavedWork.ts'
import { ownPageId, type Project, removeWork, type UnsavedWork } from './unsavedWorks.ts'

import './offerUnsavedWork.css'

/** Asks once whether people go on with what was lost. */
export async function offerUnsavedWork(): Promise<void> {
  const windowStorage = getWindowStorage()
  const pageBefore = windowStorage.getItem('pageId')
  windowStorage.setItem('pageId', ownPageId)
  // At once: the address forgets a work that the services have lost.
  const projectId = findWorkId() ?? undefined
  await whenFree()
  const works = await findLostWorks(projectId)
  await whenFree()
  // After a crash all windows come back at once, each to its own work.
  const own = works.find(({ pageId }) => pageId === pageBefore)
  const only = own ?? (works.length === 1 ? works[0] : undefined)
  if (only) offer(only)
  else if (works.length) offerSeveral(works)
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

/** Whoever presses sooner has meant something else on the page. */
const READING_MS = 500

/** The work may be somebody else's, who shall find it, too. */
function offerToKeep(question: Parameters<typeof ask>[0]): void {
  const askedAt = performance.now()
  const keep = () => {
    if (performance.now() - askedAt < READING_MS) show()
  }
  const show = () => ask({ ...question, cancelText: '先留着', onCancel: keep })
  show()
}

/** Where several people have one tablet, each finds his own. */
function offerSeveral(works: readonly UnsavedWork[]): void {
  offerToKeep({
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
    confirmBtnVisible: false,
  })
}

function offer(work: UnsavedWork): void {
  const title = titleOf(work)
  // Friends may have gone on: nobody puts an old state in the place of theirs.
  const isCopy = Boolean(editorStore.getState().oTState.collWorkId)
  offerToKeep({
    ...wordOffer(title, { isCopy, isSaved: Boolean(work.projectId) }),
    content: timeFormat.format(work.keptAt),
    onConfirm: () => void openInstead(() => tryToOpen(() => openUnsavedWork(work, isCopy))),
    denyText: '丢掉',
    onDeny: () =>
      ask({
        title: `要丢掉“${title}”没有保存的内容吗？`,
        content: '丢掉以后找不回来。',
        allowText: '丢掉',
        isDangerous: true,
        onConfirm: () => void removeWork(work),
      }),
  })
}

const titleOf = ({ project }: UnsavedWork) => (JSON.parse(project) as Project).title

function wordOffer(title: string, { isCopy, isSaved }: { isCopy: boolean; isSaved: boolean }) {
  if (isCopy) {
    return { title: `“${title}”上次的改动还没有同步，要打开成副本吗？`, allowText: '打开副本' }
  }
  if (isSaved) return { title: `“${title}”上次的改动还没有保存，要接着做吗？`, allowText: '接着做' }
  // The page may show a file of the same name.
  return { title: `还有一个作品“${title}”没有保存，要打开吗？`, allowText: '打开' }
}
