import { useEffect, useState } from 'react'

import { type EditorState, editorStore, formatIntlMessage } from '#editor/editor.ts'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'

import { PageDialog } from '../controls/PageDialog.tsx'
import { showFailure } from '../notices/tellUser.ts'
import { useEditor } from '../useEditor.ts'
import { findWorkId, openSavedWork, showVersions, tryToOpen } from '../work/openWork.ts'
import { restoreVersion } from './restoreVersion.ts'
import { listVersionsOf, type SavedVersion } from './savedVersions.ts'
import { VersionLook } from './VersionLook.tsx'

import './versionsDialog.css'

/** How the open work was at each of its saves, or the one that the page can't open. */
export function VersionsDialog() {
  const isShown = useEditor(({ common }) => common.historyDialogVisible)
  return isShown ? <Versions /> : null
}

function Versions() {
  const openId = useEditor(({ project }) => project.id)
  const openFile = useEditor(selectOpenFile)
  // From the start: an open work is away for a moment when a friend goes back to an earlier version.
  const [brokenId] = useState(() => (isWorkOpen() ? null : findWorkId()))
  const workId = brokenId ?? openId
  const [versions, setVersions] = useState<SavedVersion[]>()
  const [chosen, setChosen] = useState('')
  useEffect(() => {
    listVersionsOf(workId).then(setVersions, (error: unknown) => {
      console.error(error)
      close(brokenId)
      showFailure(formatIntlMessage('History.fetchError'))
    })
  }, [workId, brokenId])
  const currentFile = brokenId ? versions?.[0]?.kzb_url : openFile
  const restore = async ({ id, kzb_url }: SavedVersion) => {
    if (brokenId) return close(brokenId, kzb_url)
    setChosen(id)
    try {
      await restoreVersion(id)
    } catch (error) {
      console.error(error)
      showFailure('没有回退成功，请再试一次')
    }
    setChosen('')
  }
  return (
    <PageDialog
      title={formatIntlMessage('History.historyVersion')}
      className="versions"
      // What one would do meanwhile would be gone.
      close={chosen ? undefined : () => close(brokenId)}
    >
      {versions?.length === 0 && <p>{formatIntlMessage('History.noVersion')}</p>}
      <ul>
        {versions?.map((version) => (
          <li key={version.id}>
            <VersionLook {...version} />
            {version.kzb_url === currentFile ? (
              <small>现在的版本</small>
            ) : (
              <ToviButton disabled={Boolean(chosen)} onClick={() => void restore(version)}>
                {version.id === chosen ? '正在回退…' : formatIntlMessage('History.fallback')}
              </ToviButton>
            )}
          </li>
        ))}
      </ul>
    </PageDialog>
  )
}

const isWorkOpen = () => editorStore.getState().common.isProjectFinishedOpen

/** The work that the page couldn't open is tried again, or opened as the earlier file has it. */
function close(brokenId: string | null, earlierFile?: string): void {
  showVersions(false)
  if (brokenId) void tryToOpen(() => openSavedWork(brokenId, earlierFile))
}

/** The saved file, if it holds all that one sees. In a shared work friends go on without a save. */
const selectOpenFile = ({ project, common, oTState }: EditorState) =>
  common.isProjectModified || oTState.collWorkId ? undefined : project.kzbUrl
