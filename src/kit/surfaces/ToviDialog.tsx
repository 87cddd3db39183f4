import {
  useRef,
  type CSSProperties,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from 'react'
import { createPortal } from 'react-dom'

import { formatIntlMessage } from '#base/messages.ts'
import '#base/messages/editorMessages.ts'

import { classNames } from '../classNames.ts'
import { IconFont } from '../IconFont.tsx'
import { useFocusInside } from '../useFocusInside.ts'

import './dialog.css'

interface ToviDialogProps {
  visible?: boolean
  title?: ReactNode
  footer?: ReactNode
  children?: ReactNode
  /** Asks to be closed: the caller clears `visible`. */
  onClose?: () => void
  showCloseButton?: boolean
  mask?: boolean
  maskClosable?: boolean
  /** Draws into the page's dialog container instead of in place. */
  withPortal?: boolean
  className?: string
  style?: CSSProperties
}

export function ToviDialog({
  visible,
  title,
  footer,
  children,
  onClose,
  showCloseButton = true,
  mask = true,
  maskClosable = false,
  withPortal = false,
  className,
  style,
}: ToviDialogProps) {
  const container = getDialogContainer()
  const root = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLDivElement>(null)
  const hasPressBegunInside = useRef(false)
  useFocusInside(root, Boolean(visible))

  const closeByMask = ({ target, currentTarget }: MouseEvent) => {
    if (!mask || !maskClosable || target !== currentTarget) return
    // A text that is marked with the mouse may end out here.
    if (!hasPressBegunInside.current) onClose?.()
  }
  const keepKey = (event: KeyboardEvent) => {
    const target = event.target as Node
    // Parts drawn elsewhere in the page, like a dialog opened by this one, send their keys here, too.
    if (!root.current?.contains(target)) return
    if (event.key === 'Tab') keepFocus(event, root.current)
    if (!content.current?.contains(target)) event.stopPropagation()
  }

  const dialog = (
    <div
      ref={root}
      className={classNames('tovi-dialog', className)}
      style={{ display: visible ? 'block' : 'none', ...style }}
      tabIndex={-1}
      onKeyDown={keepKey}
      // Pictures of the page leave it out.
      data-html2canvas-ignore
    >
      {mask && (
        <div
          className={classNames('tovi-dialog-mask', !visible && 'hidden')}
          onClick={closeByMask}
        />
      )}
      <div
        className="tovi-dialog-scroller"
        onMouseDown={({ target, currentTarget }) => {
          hasPressBegunInside.current = target !== currentTarget
        }}
        onClick={closeByMask}
      >
        <div
          className={classNames('tovi-dialog-wrapper', visible ? 'show' : 'hidden')}
          role="dialog"
        >
          <header className={classNames(Boolean(title) && showCloseButton && 'tovi-dialog-title')}>
            <span>{title}</span>
            {showCloseButton && (
              <button
                type="button"
                className="tovi-dialog-close"
                aria-label={formatIntlMessage('close')}
                onClick={() => onClose?.()}
              >
                <IconFont type="icon-close" />
              </button>
            )}
          </header>
          <div ref={content} className="tovi-dialog-content">
            {children}
          </div>
          {footer && <div className="tovi-dialog-footer">{footer}</div>}
        </div>
      </div>
    </div>
  )
  return withPortal ? createPortal(dialog, container) : dialog
}

/** From its last control on to the first one: keys must not press what lies behind. */
function keepFocus(event: KeyboardEvent, dialog: HTMLElement): void {
  const controls = [...dialog.querySelectorAll<HTMLElement>('*')].filter(
    (one) => one.tabIndex >= 0 && !one.matches(':disabled') && one.getClientRects().length,
  )
  if (event.shiftKey) controls.reverse()
  const isAtEnd = event.target === controls[controls.length - 1]
  if (!isAtEnd && !(event.shiftKey && event.target === dialog)) return
  event.preventDefault()
  controls[0]?.focus()
}

const CONTAINER_ID = '_toviDialogContainer'

function getDialogContainer(): HTMLElement {
  const existing = document.getElementById(CONTAINER_ID)
  if (existing) return existing
  const container = document.createElement('div')
  container.id = CONTAINER_ID
  return document.body.appendChild(container)
}
