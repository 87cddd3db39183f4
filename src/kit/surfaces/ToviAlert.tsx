import { useState, type ReactNode } from 'react'

import { formatIntlMessage } from '#base/messages.ts'
import '#base/messages/editorMessages.ts'

import { classNames } from '../classNames.ts'
import { IconFont } from '../IconFont.tsx'

import './alert.css'

interface ToviAlertProps {
  /** "info", "success" or "error"; any other one has neither icon nor colour. */
  type?: string
  message?: ReactNode
  showPrefixIcon?: boolean
  icon?: ReactNode
  showCloseIcon?: boolean
  /** Decides alone, when given. */
  visible?: boolean
  onClose?: () => void
  className?: string
}

const ALERT_TYPES = ['info', 'success', 'error']

export function ToviAlert({
  type = 'info',
  message,
  showPrefixIcon = true,
  icon,
  showCloseIcon = false,
  visible,
  onClose,
  className,
}: ToviAlertProps) {
  const [isShown, setShown] = useState(true)
  const isKnown = ALERT_TYPES.includes(type)
  const classes = classNames(
    'tovi-alert',
    isKnown && `tovi-alert-${type}`,
    className,
    !(visible ?? isShown) && 'hide',
  )
  const close = () => {
    if (visible === undefined) setShown(false)
    onClose?.()
  }
  return (
    <div className={classes}>
      <div className="tovi-alert-content">
        {showPrefixIcon && (
          <span className="tovi-alert-icon">
            {icon ?? (isKnown && <IconFont type={`icon-alert-${type}`} />)}
          </span>
        )}
        {message}
      </div>
      {showCloseIcon && (
        <button
          type="button"
          className="tovi-alert-close"
          aria-label={formatIntlMessage('close')}
          onClick={close}
        >
          <IconFont type="icon-close" />
        </button>
      )}
    </div>
  )
}
