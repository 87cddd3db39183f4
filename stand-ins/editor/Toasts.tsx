// Short notices that go by themselves.
import { useEffect, useState } from 'react'

import { dispatchEditorAction, type EditorState } from '#editor/editor.ts'
import { ToviAlert } from '#kit/surfaces/ToviAlert.tsx'

import { useEditor } from './useEditor.ts'

type ToastInfo = EditorState['common']['commonToastInfo']

const TOAST_MS = 3000

/** The editor knows the newest alone: the others stay until one has had the time to read them. */
export function Toasts() {
  const newest = useEditor(({ common }) => common.commonToastInfo)
  const [seen, setSeen] = useState<ToastInfo>()
  const [toasts, setToasts] = useState<ToastInfo[]>([])
  if (newest !== seen) {
    setSeen(newest)
    const others = toasts.filter(({ message }) => message !== newest.message)
    if (newest.visible) setToasts([...others, newest])
  }
  const close = (info: ToastInfo) => setToasts((all) => all.filter((one) => one !== info))
  return (
    <div className="toasts" role="status">
      {toasts.map((info) => (
        <Toast key={info.message} info={info} close={close} />
      ))}
      <StageToast />
    </div>
  )
}

function Toast({ info, close }: { info: ToastInfo; close: (info: ToastInfo) => void }) {
  const { message, type, duration = TOAST_MS, showCloseIcon, showPrefixIcon } = info
  useEffect(() => {
    const timer = setTimeout(close, duration, info)
    return () => clearTimeout(timer)
    // oxlint-disable-next-line react/exhaustive-deps -- another toast doesn't make this one stay longer
  }, [info])
  return (
    <ToviAlert {...{ message, type, showCloseIcon, showPrefixIcon }} onClose={() => close(info)} />
  )
}

function StageToast() {
  const info = useEditor(({ common }) => common.stageToast)
  useEffect(() => {
    if (!info.visible) return
    const timer = setTimeout(dispatchEditorAction, TOAST_MS, { type: 'HIDE_STAGE_TOAST' })
    return () => clearTimeout(timer)
  }, [info])
  if (!info.visible) return null
  return <ToviAlert type="success" message={info.toast as string} />
}
