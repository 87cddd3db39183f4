import type { RefObject } from 'react'

import { usePlaced } from './usePlaced.ts'

/**
 * Shows a panel beside the element that holds it: to the right, where there is room. Its style fixes it
 * to the page, so that no scrolling card around the two cuts it off.
 */
export function useShownBeside(panel: RefObject<HTMLElement>, isOpen: boolean): void {
  usePlaced(panel, isOpen, placeBeside)
}

const GAP = 8
const EDGE = 8

function placeBeside({ style, offsetWidth, offsetHeight, parentElement }: HTMLElement): void {
  const { left, right, top, bottom } = parentElement!.getBoundingClientRect()
  const { clientWidth, clientHeight } = document.documentElement
  const lastLeft = clientWidth - EDGE - offsetWidth
  const lastTop = clientHeight - EDGE - offsetHeight
  const toLeft = left - GAP - offsetWidth
  // Over it, where both sides are too narrow.
  const besides = right + GAP <= lastLeft ? right + GAP : toLeft >= EDGE ? toLeft : lastLeft
  style.left = `${Math.max(EDGE, besides)}px`
  style.top = `${Math.max(EDGE, Math.min((top + bottom - offsetHeight) / 2, lastTop))}px`
}
