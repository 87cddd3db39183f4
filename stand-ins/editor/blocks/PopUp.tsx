import { type KeyboardEventHandler, type ReactNode, useLayoutEffect, useRef } from 'react'

import { BLOCKS_LAYER } from '#editor/editor.ts'
import { useEscape } from '#kit/useEscape.ts'
import { useFocusInside } from '#kit/useFocusInside.ts'

interface PopUpProps {
  left: number
  top: number
  close: () => void
  onKeyDown?: KeyboardEventHandler
  children: ReactNode
}

/** At that place of the page, or as near as it fits. */
export function PopUp({ left, top, close, onKeyDown, children }: PopUpProps) {
  const root = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const { style, offsetWidth, offsetHeight } = root.current!
    style.left = `${Math.max(EDGE, Math.min(left, window.innerWidth - offsetWidth - EDGE))}px`
    style.top = `${Math.max(EDGE, Math.min(top, window.innerHeight - offsetHeight - EDGE))}px`
  }, [left, top])
  useEscape(close)
  useFocusInside(root)
  return (
    <div ref={root} className={`pop-up ${BLOCKS_LAYER}`} tabIndex={-1} onKeyDown={onKeyDown}>
      {children}
    </div>
  )
}

const EDGE = 8
