import { useEffect, type RefObject } from 'react'

/** Closes what is open at the first click outside the element. */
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
}
