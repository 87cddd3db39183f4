import { useLayoutEffect, useRef, type ReactNode } from 'react'

interface PopUpProps {
  left: number
  top: number
  /** Called at a press elsewhere. Without it the content looks after that itself. */
  close?: () => void
  children: ReactNode
}

/** At that place of the page, or as near as it fits. */
export function PopUp({ left, top, close, children }: PopUpProps) {
  const root = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const { style, offsetWidth, offsetHeight } = root.current!
    style.left = `${Math.max(EDGE, Math.min(left, window.innerWidth - offsetWidth - EDGE))}px`
    style.top = `${Math.max(EDGE, Math.min(top, window.innerHeight - offsetHeight - EDGE))}px`
  }, [left, top])
  return (
    <>
      {close && <div className="pop-up-backdrop" onPointerDown={close} />}
      <div ref={root} className="pop-up">
        {children}
      </div>
    </>
  )
}

const EDGE = 8
