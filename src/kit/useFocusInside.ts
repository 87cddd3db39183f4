import { useEffect, type RefObject } from 'react'

/** Keys must not press the button behind what has opened. They go on from there when it closes. */
export function useFocusInside(element: RefObject<HTMLElement>, isOpen = true): void {
  useEffect(() => {
    const root = element.current
    const button = document.activeElement
    // Whoever is typing isn't interrupted.
    if (!isOpen || !root || !(button instanceof HTMLButtonElement) || root.contains(button)) return
    root.focus({ preventScroll: true })
    return () => {
      const focused = document.activeElement
      if (focused === document.body || root.contains(focused)) button.focus({ preventScroll: true })
    }
  }, [element, isOpen])
}
