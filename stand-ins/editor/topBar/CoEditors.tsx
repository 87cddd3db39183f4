import { useState } from 'react'

import { environmentConfig } from '#base/settings.ts'
import { inTime } from '#base/timing.ts'
import { coEditSession, dispatchEditorAction, editorStore } from '#editor/editor.ts'
import { ToviButton } from '#kit/surfaces/ToviButton.tsx'

import { getNetworkAddress } from '../../networkAddress.ts'
import { showFailure } from '../notices/tellUser.ts'
import { useEditor } from '../useEditor.ts'
import { nicknameOf } from '../user.ts'
import { saveWork } from '../work/saveWork.ts'
import { type Invitation, InvitationDialog } from './InvitationDialog.tsx'

import './coEditors.css'

/** All who are at this work, each in the colour that also frames what he has chosen. */
export function OnlineUsers() {
  const users = useEditor(({ oTState }) => oTState.onlineCooperationUserList)
  const colors = useEditor(({ oTState }) => oTState.onlineCooperationUserColorRecord)
  const ownId = useEditor(({ common }) => common.userInfo?.id)
  return (
    <div className="online-users">
      {Array.from(users, ({ id }) => (
        <span key={id} title={nicknameOf(id)}>
          <i style={{ background: colors[id] }} />
          {id === ownId ? '我' : nicknameOf(id)}
        </span>
      ))}
    </div>
  )
}

export function TogetherButton() {
  const [isPreparing, setPreparing] = useState(false)
  const [invitation, setInvitation] = useState<Invitation>()
  const invite = async () => {
    setPreparing(true)
    try {
      if (await shareWork()) setInvitation(await createInvitation())
    } catch (error) {
      console.error(error)
      showFailure('现在还不能一起编辑，请再试一次')
    }
    setPreparing(false)
  }
  return (
    <>
      <ToviButton disabled={isPreparing} onClick={() => void invite()}>
        {isPreparing ? '正在准备…' : '一起编辑'}
      </ToviButton>
      {invitation && (
        <InvitationDialog invitation={invitation} close={() => setInvitation(undefined)} />
      )}
    </>
  )
}

const ANSWER_LIMIT_MS = 20_000

/** One goes on building all the while. Gives whether others can come now. */
async function shareWork(): Promise<boolean> {
  if (editorStore.getState().oTState.collWorkId) return true
  if (!(await saveWork())) return false
  const { id, kzbUrl } = editorStore.getState().project
  const path = `/velamin/web/work/${id}/share`
  const body = JSON.stringify({ kzb_url: kzbUrl })
  const request = fetch(environmentConfig.serverHost + path, { method: 'PUT', body })
  const response = await inTime(request, ANSWER_LIMIT_MS)
  if (!response.ok) throw new Error(`${response.status} from ${path}`)
  // Somebody has just saved the work, or shared it: saving asks what is to become of both versions.
  if (!((await response.json()) as { success?: boolean }).success) return shareWork()
  const isStillOpen = () => editorStore.getState().project.id === id
  if (!isStillOpen()) return false
  dispatchEditorAction({ type: 'SET_COLL_WORK_ID', payload: { id } })
  await coEditSession.init(id, { isOpen: true })
  return isStillOpen()
}

async function createInvitation(): Promise<Invitation> {
  const networkAddress = await getNetworkAddress()
  const { id } = editorStore.getState().project
  return {
    address: `${networkAddress ?? location.origin}/editor/?workId=${id}&user=friend`,
    isForNetwork: networkAddress !== undefined,
  }
}
