import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { onTestFinished } from 'vitest'

/** Draws a control on the page until the test ends, and gives the element around it. */
export function show(control: ReactNode): HTMLElement {
  return showChanging(control).place
}

/** The same, with what draws it anew and what removes it. */
export function showChanging(control: ReactNode) {
  const place = document.body.appendChild(document.createElement('div'))
  const root = createRoot(place)
  const redraw = (next: ReactNode) => flushSync(() => root.render(next))
  redraw(control)
  onTestFinished(() => {
    root.unmount()
    place.remove()
  })
  return { place, redraw, remove: () => flushSync(() => redraw(null)) }
}
