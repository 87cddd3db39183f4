import { useLayoutEffect, useState, type RefObject } from 'react'

/** The inner size, before any transform. */
export function useSizeOf(element: RefObject<HTMLElement>) {
  const [size, setSize] = useState({ width: 360, height: 640 })
  useLayoutEffect(() => {
    if (!element.current) return
    const observer = new ResizeObserver(([entry]) => entry && setSize(entry.contentRect))
    observer.observe(element.current)
    return () => observer.disconnect()
  }, [element])
  return size
}
