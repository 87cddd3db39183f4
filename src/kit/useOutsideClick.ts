import { useEffect, useLayoutEffect, type RefObject } from 'react'

import { useEscape } from './useEscape.ts'

/**
 * Closes what is open at the first click outside the element, or with Escape. Keys that were in it then go
 * on from the button that had opened it, the first one of the element.
 */
export function useOutsideClick(
  element: RefObject<HTMLElement>,
  isOpen: boolean,
  setOpen: (isOpen: false) => void,
): void {
  useEffect(() => {
    if (!isOpen) return
    const close = ({ target }: MouseEvent) => {
      if (!element.current?.contains(target as Node)) setOpen(false)
    }
    // On the way down: a click that opens it from elsewhere has already passed here.
    document.addEventListener('click', close, { capture: true })
    return () => document.removeEventListener('click', close, { capture: true })
  }, [element, isOpen, setOpen])
  useEscape(isOpen && (() => setOpen(false)))
  useLayoutEffect(() => {
    const root = element.current
    if (!isOpen || !root) return
    return () => {
      if (!root.contains(document.activeElement)) return
      root.querySelector('button')?.focus({ preventScroll: true })
    }
  }, [element, isOpen])
}
