import { useEffect, useRef, useState } from 'react'

import { cssUrl } from '#base/cssUrl.ts'
import { isMobileUserAgent } from '#base/platform.ts'

import type { DialogRequest } from './dialogModel.ts'

interface Props {
  request: DialogRequest
  isStyleA: boolean
  confirm: (value: string) => void
  cancel: (value: string) => void
}

export function DialogView({ request, isStyleA, confirm, cancel }: Props) {
  const [input, setInput] = useState('')
  const { type, title, text, showCancelButton } = request
  const dialog = useRef<HTMLDivElement>(null)
  useEffect(() => takeKeys(dialog.current!, type), [type])
  const isSelection = type === 'SELECT'
  const image = type === 'MESSAGE' && request.image
  const partCount = [image, title, text].filter(Boolean).length
  const isBare = type === 'PROMPT' ? partCount === 0 : partCount <= 1
  const layout = isBare ? 'dialog-content-bare' : image ? 'dialog-content-with-image' : ''

  const cancelButton = showCancelButton ? (
    <button
      type="button"
      className="dialog-cancel"
      onClick={() => cancel(isSelection ? '' : CANCEL)}
    >
      {CANCEL}
    </button>
  ) : null
  const mainButton = (label: string, answer = label) => (
    <button type="button" dir="auto" className="dialog-main" onClick={() => confirm(answer)}>
      {label}
    </button>
  )
  // Under options that stand one below the other it comes last.
  const isCancelLast = isSelection && isStyleA
  return (
    <div
      ref={dialog}
      tabIndex={-1}
      id="TOVI_PLAYER_DIALOG"
      className={`dialog ${isStyleA ? 'dialog-style-a' : 'dialog-style-b'}`}
      data-type={type}
      role="dialog"
      aria-modal
    >
      <div className={`dialog-content ${layout}`}>
        {image && <div className="dialog-image" style={{ backgroundImage: cssUrl(image) }} />}
        {title && (
          <div className="dialog-title" dir="auto">
            {title}
          </div>
        )}
        {text && (
          <div className="dialog-text" dir="auto">
            {text}
          </div>
        )}
        {type === 'PROMPT' && (
          <input
            dir="auto"
            id="TOVI_PLAYER_DIALOG_INPUT"
            // Else browsers offer what others have answered on this device.
            autoComplete="off"
            placeholder={request.placeholder}
            value={input}
            onChange={({ target }) => setInput(target.value)}
          />
        )}
      </div>
      <div className={isSelection ? 'dialog-options' : 'dialog-buttons'}>
        {!isCancelLast && cancelButton}
        {type === 'MESSAGE' && mainButton(request.confirmButtonText)}
        {type === 'PROMPT' && mainButton('确定', input)}
        {type === 'SELECT' && mainButton(request.option1)}
        {type === 'SELECT' && mainButton(request.option2)}
        {isCancelLast && cancelButton}
      </div>
    </div>
  )
}

const CANCEL = '取消'

/** Else keys would go on pressing the button that the dialog covers. */
function takeKeys(dialog: HTMLElement, type: DialogRequest['type']): void {
  // Whoever is typing isn't interrupted, nor an author who does so beside the preview.
  const isTyping = document.querySelector(':focus:read-write, iframe:focus')
  if (isTyping || !document.hasFocus()) return
  // A phone's keyboard would come up by itself.
  const field = isMobileUserAgent() ? null : dialog.querySelector('input')
  const answer = type === 'MESSAGE' ? dialog.querySelector<HTMLElement>('.dialog-main') : field
  const target = answer ?? dialog
  target.focus()
}
