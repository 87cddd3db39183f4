import {
  forwardRef,
  useEffect,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
  type CSSProperties,
  type ReactNode,
} from 'react'

import { classNames } from '../classNames.ts'
import { useOutsideClick } from '../useOutsideClick.ts'
import { useShownInSight } from '../useShownInSight.ts'

import './popover.css'

interface ToviPopoverProps {
  /** A click on it opens the popover. */
  children?: ReactNode
  content?: ReactNode
  defaultVisible?: boolean
  /** A click elsewhere closes the popover. */
  autoClose?: boolean
  disabled?: boolean
  onOpen?: () => void
  /** Also called when the popover is first drawn closed, and when this function is a new one. */
  onClose?: () => void
  onHide?: () => void
  className?: string
  contentClassName?: string
  style?: CSSProperties
}

export interface ToviPopoverHandle {
  target: HTMLElement | null
  /** As it was last drawn. */
  visible: boolean
  showContent(): void
  hideContent(): void
}

export const ToviPopover = forwardRef<ToviPopoverHandle, ToviPopoverProps>(function ToviPopover(
  {
    children,
    content,
    defaultVisible = false,
    autoClose = true,
    disabled = false,
    onOpen,
    onClose,
    onHide,
    className,
    contentClassName,
    style,
  },
  handle,
) {
  const root = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const [visible, setVisible] = useState(defaultVisible)
  useOutsideClick(root, visible && autoClose, setVisible)
  useShownInSight(panel, visible)

  const reportOpening = useRef(onOpen)
  useLayoutEffect(() => {
    reportOpening.current = onOpen
  })
  useEffect(() => {
    if (visible) reportOpening.current?.()
  }, [visible])
  useEffect(() => {
    if (!visible || !autoClose) onClose?.()
  }, [visible, autoClose, onClose])

  useImperativeHandle(handle, () => ({
    target: root.current,
    visible,
    showContent: () => {
      setVisible(true)
      onOpen?.()
    },
    hideContent: () => {
      setVisible(false)
      onHide?.()
    },
  }))

  return (
    <div ref={root} className={classNames('tovi-popover', className)} style={style}>
      <div className="tovi-popover-children" onClick={() => setVisible(!disabled)}>
        {children}
      </div>
      <div
        ref={panel}
        className={classNames('tovi-popover-content', contentClassName, visible ? 'show' : 'hide')}
      >
        {content}
      </div>
      {disabled && <div className="tovi-popover-disabled-mask" />}
    </div>
  )
})
