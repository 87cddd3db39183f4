/*
 * Joins a button and an overlay through a popover, which itself knows whether it is open. isActive
 * only follows its onOpen and onClose, for the button's look and aria-expanded. A click on the
 * overlay first hides the content, then bubbles to the outer element, where the caller's onClick
 * can show it again.
 */
import { useCallback, useRef, useState, type ReactNode } from 'react'

import { classNames } from '../classNames.ts'
import { IconFont } from '../IconFont.tsx'
import { ToviPopover, type ToviPopoverHandle } from '../surfaces/ToviPopover.tsx'

import './dropdown.css'

interface ToviDropdownProps {
  children?: ReactNode
  overlay?: ReactNode
  showDropdownIcon?: boolean
  className?: string
  /** Hears of every click on trigger and overlay, and has the last word on what then shows. */
  onClick?: (isVisible: boolean, show: (isShown: boolean) => void) => void
}

export function ToviDropdown({
  children,
  overlay,
  showDropdownIcon = true,
  className,
  onClick,
}: ToviDropdownProps) {
  const popover = useRef<ToviPopoverHandle>(null)
  const [isActive, setActive] = useState(false)
  // Stays the same function from one drawing to the next.
  const deactivate = useCallback(() => setActive(false), [])
  // Works through the popover's handle and leaves isActive to the callbacks, so the two can't be
  // set apart from here. Without a mounted popover it does nothing.
  const show = (isShown: boolean) => {
    if (isShown) popover.current?.showContent()
    else popover.current?.hideContent()
  }
  return (
    <div
      className={classNames('tovi-dropdown', className)}
      onClick={() => onClick?.(Boolean(popover.current?.visible), show)}
    >
      <ToviPopover
        ref={popover}
        contentClassName="tovi-dropdown-overlay"
        onOpen={() => setActive(true)}
        onClose={deactivate}
        content={<div onClick={() => show(false)}>{overlay}</div>}
      >
        <button
          type="button"
          className={classNames('tovi-dropdown-selector', isActive && 'tovi-dropdown-active')}
          aria-expanded={isActive}
        >
          {children}
          {showDropdownIcon && (
            <IconFont type="icon-dropdown-down" className="tovi-dropdown-down-icon" />
          )}
        </button>
      </ToviPopover>
    </div>
  )
}
