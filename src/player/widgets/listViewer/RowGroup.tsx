import { useEffect, useRef, useState, type ReactNode, type RefObject } from 'react'

interface Props {
  scroller: RefObject<Element>
  /** Rows at the top are there before anybody scrolls. */
  isAtTop: boolean
  render: () => ReactNode
}

/** Until the rows have been in the page. A wrong guess moves nothing that the user sees. */
const ESTIMATED_HEIGHT = 600

/** A few rows of a long list. Far from the display only their place is in the page, as high as they were. */
export function RowGroup({ scroller, isAtTop, render }: Props) {
  const place = useRef<HTMLDivElement>(null)
  const [height, setHeight] = useState(isAtTop ? undefined : ESTIMATED_HEIGHT)
  useEffect(() => {
    const observer = new IntersectionObserver(
      (entries) => {
        const { isIntersecting, boundingClientRect } = entries[entries.length - 1]!
        setHeight(isIntersecting ? undefined : boundingClientRect.height)
      },
      { root: scroller.current, rootMargin: '200% 0px' },
    )
    observer.observe(place.current!)
    return () => observer.disconnect()
  }, [scroller])
  return (
    <div ref={place} className="list-row-group" style={{ height }}>
      {height === undefined && render()}
    </div>
  )
}
