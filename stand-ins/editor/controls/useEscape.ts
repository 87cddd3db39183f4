import { useEffect, useLayoutEffect, useRef } from 'react'

/** One for each thing that is open, the latest last. */
const listeners: ((event: KeyboardEvent) => void)[] = []

/** Escape closes what has opened last and nothing else, also while one types there. */
export function useEscape(close: (() => void) | false | undefined): void {
  const isOpen = Boolean(close)
  const newestClose = useRef(close)
  useLayoutEffect(() => {
    newestClose.current = close
  })
  useEffect(() => {
    if (!isOpen) return
    const closeByKey = ({ key, isComposing }: KeyboardEvent) => {
      const isLatest = listeners.at(-1) === closeByKey
      // The key may also end the writing of a Chinese word.
      if (key === 'Escape' && !isComposing && isLatest && newestClose.current) newestClose.current()
    }
    listeners.push(closeByKey)
    // Menus and questions lie over these: they listen to the document, and keep the key to themselves.
    document.body.addEventListener('keydown', closeByKey, { capture: true })
    return () => {
      listeners.splice(listeners.indexOf(closeByKey), 1)
      document.body.removeEventListener('keydown', closeByKey, { capture: true })
    }
  }, [isOpen])
}
