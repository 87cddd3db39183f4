import { useLayoutEffect, type RefObject } from 'react'

/** Lets one see a panel when it opens at the edge of the page. */
export function useShownInSight(panel: RefObject<HTMLElement>, isOpen: boolean): void {
  useLayoutEffect(() => {
    if (isOpen && panel.current) bringIntoSight(panel.current)
  }, [panel, isOpen])
}

const EDGE = 8

function bringIntoSight(panel: HTMLElement): void {
  panel.style.marginLeft = ''
  const { left, right } = panel.getBoundingClientRect()
  const excess = right + EDGE - document.documentElement.clientWidth
  if (excess > 0) panel.style.marginLeft = `${-Math.min(excess, left - EDGE)}px`
  panel.scrollIntoView({ block: 'nearest' })
}
