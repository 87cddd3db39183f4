import { useRef, type ReactNode } from 'react'

import { formatIntlMessage } from '#base/messages.ts'
import '#base/messages/editorMessages.ts'
import { reportFailure } from '#base/reportFailure.ts'

import { classNames } from '../classNames.ts'
import { HotkeyBinding, HotkeyScope } from '../hotkeys/HotkeyScope.tsx'
import { ToviButton } from '../surfaces/ToviButton.tsx'
import { ToviDialog } from '../surfaces/ToviDialog.tsx'
import { useEscape } from '../useEscape.ts'

import './confirmDialog.css'

export interface ConfirmDialogProps {
  title?: ReactNode
  content?: ReactNode
  /** These may return a promise: until it is done the dialog takes no other answer. */
  onConfirm?: () => unknown
  onCancel?: () => unknown
  onDeny?: () => unknown
  /** Not called by the dialog itself. */
  onClose?: () => unknown
  className?: string
  isDangerous?: boolean
  allowText?: ReactNode
  cancelText?: ReactNode
  /** Adds a third button. */
  denyText?: ReactNode
  cancelBtnVisible?: boolean
  confirmBtnVisible?: boolean
  mask?: boolean
}

/** Asks before something happens. Enter confirms, unless one of its buttons has the focus; Escape cancels. */
export function ConfirmDialog({
  title,
  content,
  onConfirm,
  onCancel,
  onDeny,
  className,
  isDangerous,
  allowText = formatIntlMessage('confirm'),
  cancelText = formatIntlMessage('cancel'),
  denyText,
  cancelBtnVisible = true,
  confirmBtnVisible = true,
  mask = true,
}: ConfirmDialogProps) {
  const root = useRef<HTMLDivElement>(null)
  const isAnswering = useRef(false)

  const answer = async (handler?: () => unknown) => {
    if (isAnswering.current) return
    isAnswering.current = true
    try {
      await handler?.()
    } catch (failure) {
      reportFailure(failure)
    }
    isAnswering.current = false
  }
  const confirmByKey = (event?: KeyboardEvent) => {
    // The key that has opened the dialog may still be held: that is no answer.
    if (event?.repeat) return isOnTop(root.current)
    const focused = document.activeElement
    const isButtonFocused = focused?.tagName === 'BUTTON' && root.current?.contains(focused)
    if (isButtonFocused || !isOnTop(root.current)) return false
    void answer(onConfirm)
    return true
  }
  useEscape(() => {
    if (cancelBtnVisible) void answer(onCancel)
  })

  return (
    <ToviDialog
      visible
      withPortal
      showCloseButton={false}
      mask={mask}
      className={classNames(
        'tovi-confirm-dialog',
        Boolean(denyText) && 'tovi-confirm-dialog-secondary',
        className,
      )}
    >
      {/* On the way down: a click on the text focuses the dialog, which keeps keys to itself. */}
      <HotkeyScope useCapture>
        <HotkeyBinding keys="enter" callback={confirmByKey} />
      </HotkeyScope>
      <div ref={root}>
        <h2>{title}</h2>
        <div className="tovi-confirm-dialog-text">{content}</div>
        <div className="tovi-confirm-dialog-buttons">
          {cancelBtnVisible && (
            <ToviButton type="light" onClick={() => void answer(onCancel)}>
              {cancelText}
            </ToviButton>
          )}
          {denyText && (
            <ToviButton
              className="tovi-confirm-dialog-deny"
              onClick={() => !isAnswering.current && onDeny?.()}
            >
              {denyText}
            </ToviButton>
          )}
          {confirmBtnVisible && (
            <ToviButton type="primary" danger={isDangerous} onClick={() => void answer(onConfirm)}>
              {allowText}
            </ToviButton>
          )}
        </div>
      </div>
    </ToviDialog>
  )
}

/** The page may show several dialogs: Enter is for the one that people see. */
function isOnTop(part: HTMLElement | null): boolean {
  const shown = [...document.querySelectorAll('.tovi-dialog')].filter(
    (dialog) => dialog.getClientRects().length,
  )
  return Boolean(shown.pop()?.contains(part))
}
