// Short notices that go by themselves.
import { useEffect, useState } from 'react'

import type { EditorState } from '#editor/editor.ts'
import { ToviAlert } from '#kit/surfaces/ToviAlert.tsx'

import { useEditor } from '../useEditor.ts'

type ToastInfo = EditorState['common']['commonToastInfo']

const TOAST_MS = 3000

/** The editor knows the newest alone: the others stay until one has had the time to read them. */
export function Toasts() {
  const common = useEditor((state) => state.common.commonToastInfo)
  const stage = useEditor((state) => state.common.stageToast)
  const [seen, setSeen] = useState<{ common?: typeof common; stage?: typeof stage }>({})
  const [toasts, setToasts] = useState<ToastInfo[]>([])
  const add = (info: ToastInfo) =>
    setToasts((all) => [...all.filter(({ message }) => message !== info.message), info])
  if (common !== seen.common || stage !== seen.stage) {
    setSeen({ common, stage })
    if (common !== seen.common && common.visible) add(common)
    if (stage !== seen.stage && stage.visible) {
      add({ visible: true, type: 'success', message: stage.toast as string })
    }
  }
  const close = (info: ToastInfo) => setToasts((all) => all.filter((one) => one !== info))
  return (
    <div className="toasts" role="status">
      {toasts.map((info) => (
        <Toast key={info.message} info={info} close={close} />
      ))}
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
