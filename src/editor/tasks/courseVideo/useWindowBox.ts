import { type PointerEvent, useEffect, useRef, useState } from 'react'

import { type Box, getFirstBox, moveBox, type ResizeDirection, resizeBox } from './windowBox.ts'

/** Lets one drag and resize the window within the page. */
export function useWindowBox() {
  const [box, setBox] = useState(getFirstBox)
  const page = useRef<HTMLElement>()

  useEffect(() => {
    const bounds = document.createElement('div')
    bounds.id = 'KUX-rumple-video-player-bound'
    document.body.append(bounds)
    page.current = bounds
    return () => bounds.remove()
  }, [])

  const follow = (
    event: PointerEvent,
    change: (start: Box, move: { x: number; y: number }, page: Element) => Box,
  ) => {
    const { currentTarget: handle, pointerId, clientX, clientY } = event
    // Frames on the page would take the pointer's moves.
    handle.setPointerCapture(pointerId)
    const move = (to: globalThis.PointerEvent) => {
      const distance = { x: to.clientX - clientX, y: to.clientY - clientY }
      if (page.current) setBox(change(box, distance, page.current))
    }
    handle.addEventListener('pointermove', move as EventListener)
    const release = () => handle.removeEventListener('pointermove', move as EventListener)
    handle.addEventListener('lostpointercapture', release, { once: true })
  }

  return {
    box,
    drag: (event: PointerEvent) => follow(event, moveBox),
    resize: (event: PointerEvent, direction: ResizeDirection) =>
      follow(event, (start, move, bounds) => resizeBox(start, direction, move, bounds)),
  }
}
