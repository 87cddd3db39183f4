import { useEffect, useState, type ReactNode } from 'react'

/** For what can't be seen at first: it doesn't keep the user waiting for the first screen. */
export function AfterFirstPaint({ children }: { children: ReactNode }) {
  const [isPainted, setPainted] = useState(false)
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>
    // The frame is painted after these callbacks.
    const frame = requestAnimationFrame(() => (timer = setTimeout(setPainted, 0, true)))
    return () => {
      cancelAnimationFrame(frame)
      clearTimeout(timer)
    }
  }, [])
  return isPainted ? children : null
}
