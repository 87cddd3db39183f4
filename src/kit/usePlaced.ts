import { useLayoutEffect, type RefObject } from 'react'

/** Finds a panel its place when it opens, and at each new size of the window: the screen's keyboard may come for it. */
export function usePlaced(
  panel: RefObject<HTMLElement>,
  isOpen: boolean,
  place: (panel: HTMLElement) => void,
): void {
  useLayoutEffect(() => {
    if (!isOpen) return
    const follow = () => panel.current && place(panel.current)
    follow()
    window.addEventListener('resize', follow)
    return () => window.removeEventListener('resize', follow)
  }, [panel, isOpen, place])
}
