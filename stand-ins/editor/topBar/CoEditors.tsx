import { editorStore, isSavedProjectId } from '#editor/editor.ts'
import { environmentConfig } from '#base/settings.ts'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'

import { openSavedWork } from '../openWork.ts'
import { saveWork } from '../saveWork.ts'
import { showFailure } from '../tellUser.ts'
import { useEditor } from '../useEditor.ts'
import { nicknameOf } from '../user.ts'

/** All who are at this work, each in the colour that also frames what he has chosen. */
export function OnlineUsers() {
  const users = useEditor(({ oTState }) => oTState.onlineCooperationUserList)
  const colors = useEditor(({ oTState }) => oTState.onlineCooperationUserColorRecord)
  return (
    <div className="online-users">
      {Array.from(users, ({ id }) => (
        <span key={id} role="img" title={nicknameOf(id)} style={{ background: colors[id] }} />
      ))}
    </div>
  )
}

export const TogetherButton = () => (
  <ToviButton onClick={() => void editTogether()}>一起编辑</ToviButton>
)

/** A second window stands for the friend's computer. */
async function editTogether(): Promise<void> {
  await saveWork()
  const { project, common } = editorStore.getState()
  // Saving has told why.
  if (!isSavedProjectId(project.id) || common.isProjectModified) return
  const path = `/velamin/web/work/${project.id}/share`
  try {
    const response = await fetch(environmentConfig.serverHost + path, { method: 'PUT' })
    if (!response.ok) throw new Error(`${response.status} from ${path}`)
    await openSavedWork(project.id)
    // Without an opener it is somebody else's window, with a storage of its own.
    open(`/editor/?workId=${project.id}&user=2`, '_blank', 'noopener')
  } catch (error) {
    console.error(error)
    showFailure('现在还不能一起编辑，请再试一次')
  }
}
