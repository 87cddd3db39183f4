import { useEffect, type RefObject } from 'react'

/** Keys must not press what lies behind what has opened. They go on from there when it closes. */
export function useFocusInside(element: RefObject<HTMLElement>, isOpen = true): void {
  useEffect(() => {
    const root = element.current
    const opener = document.activeElement as (Element & HTMLOrSVGElement) | null
    if (!isOpen || !root || !opener || root.contains(opener)) return
    // Whoever is typing or playing isn't interrupted.
    if (opener.matches(':read-write, iframe')) return
    root.focus({ preventScroll: true })
    return () => {
      const focused = document.activeElement
      if (focused === document.body || root.contains(focused)) opener.focus({ preventScroll: true })
    }
  }, [element, isOpen])
}
