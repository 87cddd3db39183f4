import { useEffect, useRef, type ReactNode } from 'react'

import './longRow.css'

interface LongRowProps {
  className: string
  /** The id of the chosen child, which comes into view. */
  chosenId: string | undefined
  children: ReactNode[]
}

/** A row that one moves sideways where there is no room for all. */
export function LongRow({ className, chosenId, children }: LongRowProps) {
  const row = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const scroll = () =>
      row.current
        ?.querySelector('[aria-current=true], [aria-pressed=true]')
        ?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    // All else that changes with the choice is on the page by then: the browser lays it out once.
    const frame = requestAnimationFrame(scroll)
    return () => cancelAnimationFrame(frame)
  }, [chosenId, children.length])
  return (
    <div
      ref={row}
      className={`long-row ${className}`}
      // A mouse has a wheel for one direction only.
      onWheel={({ currentTarget, deltaY }) => currentTarget.scrollBy(deltaY, 0)}
    >
      {children}
    </div>
  )
}
