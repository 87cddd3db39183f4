import type { RefObject } from 'react'

import { usePlaced } from './usePlaced.ts'

/** Lets one see a panel when it opens at the edge of the page. */
export function useShownInSight(panel: RefObject<HTMLElement>, isOpen: boolean): void {
  usePlaced(panel, isOpen, bringIntoSight)
}

const EDGE = 8

function bringIntoSight(panel: HTMLElement): void {
  panel.style.marginLeft = ''
  const { left, right } = panel.getBoundingClientRect()
  const excess = right + EDGE - document.documentElement.clientWidth
  if (excess > 0) panel.style.marginLeft = `${-Math.min(excess, left - EDGE)}px`
  panel.scrollIntoView({ block: 'nearest' })
}
