import { useEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react'

import { classNames } from '../classNames.ts'
import { useShownBeside } from '../useShownBeside.ts'

import './uploadButton.css'

interface ToviUploadButtonProps {
  onChange?: (files: File[]) => void
  onCancel?: () => void
  multiple?: boolean
  /** Any file when empty. */
  accept?: string
  tooltip?: string
  className?: string
  style?: CSSProperties
  children?: ReactNode
}

/** A click on it lets the user choose files. */
export function ToviUploadButton({
  onChange,
  onCancel,
  multiple = false,
  accept = '',
  tooltip = '',
  className,
  style,
  children,
}: ToviUploadButtonProps) {
  const input = useRef<HTMLInputElement>(null)
  const hint = useRef<HTMLDivElement>(null)
  const [isPointedAt, setPointedAt] = useState(false)
  useShownBeside(hint, isPointedAt)
  useEffect(() => {
    const field = input.current
    const cancel = () => onCancel?.()
    // The view library doesn't know this event of the field.
    field?.addEventListener('cancel', cancel)
    return () => field?.removeEventListener('cancel', cancel)
  }, [onCancel])
  return (
    <div
      className={classNames('tovi-upload-button', className)}
      style={style}
      onClick={() => input.current?.click()}
      // A finger would leave it there.
      onPointerEnter={({ pointerType }) => setPointedAt(pointerType === 'mouse')}
      onPointerLeave={() => setPointedAt(false)}
    >
      <input
        ref={input}
        type="file"
        hidden
        multiple={multiple}
        accept={accept}
        onClick={(event) => event.stopPropagation()}
        onChange={({ currentTarget }) => {
          // Emptying the field empties its list, too.
          const files = [...(currentTarget.files ?? [])]
          currentTarget.value = ''
          onChange?.(files)
        }}
      />
      <div className="tovi-upload-button-content">{children}</div>
      {tooltip && isPointedAt && (
        <div ref={hint} className="tovi-tooltip" role="tooltip">
          {tooltip}
        </div>
      )}
    </div>
  )
}
