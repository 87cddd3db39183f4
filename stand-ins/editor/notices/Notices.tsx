// What the editor tells its users, and asks them.
import type { ReactNode } from 'react'

import type { FileCheckResult } from '#base/fileChecks.ts'
import { environmentConfig } from '#base/settings.ts'
import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'
import { ConfirmDialog } from '#kit/dialogs/ConfirmDialog.tsx'
import { useEscape } from '#kit/useEscape.ts'

import { useEditor } from '../useEditor.ts'
import { readUser } from '../user.ts'
import { Toasts } from './Toasts.tsx'

export const Notices = () => (
  <>
    <Toasts />
    <RefusedFiles />
    <Question />
    <SignIn />
  </>
)

/** Some of many files can't be used: each has its reason. */
function RefusedFiles() {
  const { visible, importFailResults, fileType } = useEditor(
    ({ common }) => common.importFailToastInfo,
  )
  const close = () => dispatchEditorAction({ type: 'HIDE_IMPORT_FAIL_TOAST' })
  useEscape(visible && close)
  if (!visible) return null
  const refused = importFailResults as FileCheckResult[]
  const isSound = fileType === 'sound'
  const hasWrongFormat = refused.some(
    ({ message }) => message === formatIntlMessage('illegalFormat'),
  )
  return (
    <ConfirmDialog
      title={formatIntlMessage(isSound ? 'importSoundFailTitle' : 'importImageFailTitle')}
      content={
        <>
          <ul className="refused-files">
            {refused.map(({ file, message }, index) => (
              <li key={index}>
                <strong>{file.name}</strong> {message}
              </li>
            ))}
          </ul>
          {hasWrongFormat && (
            <p>
              {isSound
                ? '声音可以先转成 MP3 或 WAV。'
                : '图片可以先另存为 JPEG 或 PNG，图标要用 SVG。'}
            </p>
          )}
        </>
      }
      cancelBtnVisible={false}
      allowText={formatIntlMessage('know')}
      onConfirm={close}
      onCancel={close}
    />
  )
}

function Question() {
  const { visible, content, onConfirm, onCancel, onDeny, onClose, ...dialog } = useEditor(
    ({ common }) => common.confirmDialogInfo,
  )
  if (!visible) return null
  const answer = (handler?: () => void) => () => {
    dispatchEditorAction({ type: 'CLOSE_CONFIRM_DIALOG' })
    handler?.()
    onClose?.()
  }
  return (
    <ConfirmDialog
      {...dialog}
      content={content as ReactNode}
      onConfirm={answer(onConfirm)}
      onCancel={answer(onCancel)}
      onDeny={answer(onDeny)}
    />
  )
}

/** Where people sign in with a name and password, this happens by itself. */
const renewSession = () =>
  fetch(`${environmentConfig.serverHost}/session`, {
    method: 'PUT',
    body: JSON.stringify({ isSignedIn: true }),
  })

function SignIn() {
  const { visible, onSuccess } = useEditor(({ common }) => common.signInDialogInfo)
  if (!visible) return null
  const close = () => dispatchEditorAction({ type: 'CLOSE_SIGN_IN_DIALOG' })
  const signIn = async () => {
    await renewSession()
    dispatchEditorAction({ type: 'ASYNC_SET_USER_INFO', payload: readUser() })
    close()
    onSuccess?.()
  }
  return (
    <ConfirmDialog
      title="登录"
      content={`登录以后，作品就能保存了。`}
      allowText={`我是${readUser().nickname}`}
      onConfirm={signIn}
      onCancel={close}
    />
  )
}
