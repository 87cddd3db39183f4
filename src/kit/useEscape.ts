import { useEffect, useLayoutEffect, useRef } from 'react'

import { isInputMethodKey } from './inputMethod.ts'

/** What closes each thing that is open on the page, the latest last. */
const openThings: (() => void)[] = []

/** Escape closes what has opened last and nothing else, also while one types there. */
export function useEscape(close: (() => void) | false | undefined): void {
  const isOpen = Boolean(close)
  const newestClose = useRef(close)
  useLayoutEffect(() => {
    newestClose.current = close
  })
  useEffect(() => {
    if (!isOpen) return
    const closeThis = () => newestClose.current && newestClose.current()
    openThings.push(closeThis)
    // Captured, so before things below hear the key. To add the same listener again changes nothing.
    document.addEventListener('keydown', closeLatest, { capture: true })
    return () => void openThings.splice(openThings.indexOf(closeThis), 1)
  }, [isOpen])
}

function closeLatest(event: KeyboardEvent): void {
  const close = openThings.at(-1)
  // The key may also end the writing of a Chinese word.
  if (!close || event.key !== 'Escape' || isInputMethodKey(event)) return
  event.stopPropagation()
  // A key that is held closes one thing only.
  if (!event.repeat) close()
}
