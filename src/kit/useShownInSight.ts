import { useLayoutEffect, type RefObject } from 'react'

/** Keeps a panel that has opened off the page's right edge, and scrolls to what of it lies below. */
export function useShownInSight(panel: RefObject<HTMLElement>, isOpen: boolean): void {
  useLayoutEffect(() => {
    if (!isOpen || !panel.current) return
    const { style } = panel.current
    style.marginLeft = ''
    const { left, right } = panel.current.getBoundingClientRect()
    const room = document.documentElement.clientWidth - EDGE
    if (right > room) style.marginLeft = `${-Math.min(right - room, left - EDGE)}px`
    panel.current.scrollIntoView({ block: 'nearest' })
  }, [panel, isOpen])
}

const EDGE = 8
