import { useEffect, useState } from 'react'

import { dispatchEditorAction, type EditorState, formatIntlMessage } from '#editor/editor.ts'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'

import { PageDialog } from '../controls/PageDialog.tsx'
import { showFailure } from '../notices/tellUser.ts'
import { useEditor } from '../useEditor.ts'
import { restoreVersion } from './restoreVersion.ts'
import { listVersionsOf, type SavedVersion } from './savedVersions.ts'
import { VersionLook } from './VersionLook.tsx'

import './versionsDialog.css'

export const showVersions = (isShown: boolean): void =>
  void dispatchEditorAction({ type: 'SHOW_HISTORY_DIALOG', payload: isShown })

/** How the open work was at each of its saves. */
export function VersionsDialog() {
  const isShown = useEditor(({ common }) => common.historyDialogVisible)
  return isShown ? <Versions /> : null
}

function Versions() {
  const workId = useEditor(({ project }) => project.id)
  const openFile = useEditor(selectOpenFile)
  const [versions, setVersions] = useState<SavedVersion[]>()
  const [chosen, setChosen] = useState('')
  useEffect(() => {
    listVersionsOf(workId).then(setVersions, (error: unknown) => {
      console.error(error)
      showVersions(false)
      showFailure(formatIntlMessage('History.fetchError'))
    })
  }, [workId])
  const restore = async (id: string) => {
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
      close={chosen ? undefined : () => showVersions(false)}
    >
      {versions?.length === 0 && <p>{formatIntlMessage('History.noVersion')}</p>}
      <ul>
        {versions?.map((version) => (
          <li key={version.id}>
            <VersionLook {...version} />
            {version.kzb_url === openFile ? (
              <small>现在的版本</small>
            ) : (
              <ToviButton disabled={Boolean(chosen)} onClick={() => void restore(version.id)}>
                {version.id === chosen ? '正在回退…' : formatIntlMessage('History.fallback')}
              </ToviButton>
            )}
          </li>
        ))}
      </ul>
    </PageDialog>
  )
}

/** Holds all that one sees. Friends go on without a save. */
const selectOpenFile = ({ project, common, oTState }: EditorState) =>
  common.isProjectModified || oTState.collWorkId ? undefined : project.kzbUrl
