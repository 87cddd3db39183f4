/*
 * Changes 300 texts one after the other, through the player's operation and through bare React
 * state. Both sides go through `changeAll`, which differs only in the page and the `change` it
 * gets. The bare texts leave their state setters in `setters` under their index, so that page has
 * to be drawn before the first change.
 */
import { useLayoutEffect, useState } from 'react'
import { flushSync } from 'react-dom'

import { setTextWidgetContent } from '#player/operations.ts'

import { text } from '../../samples/source/widgets.ts'
import { timed, type Comparison } from '../comparison.ts'
import { draw, drawWork } from '../drawWork.tsx'

const WIDGETS = 300

const ids = Array.from({ length: WIDGETS }, (_, index) => `TEXT_WIDGET_${index}`)
/**
 * Ten in a row: index 23 lies at x = 108 and y = 40.
 */
const places = ids.map((_, index) => ({ x: (index % 10) * 36, y: Math.floor(index / 10) * 20 }))

let round = 0

/** Changes every widget once, one after the other, and waits for each until the page is laid out. */
async function changeAll(drawn: Element, change: (index: number, content: string) => void) {
  // Taken once, in document order, so the span at an index has to belong to the widget of that
  // index and stay the same element through its changes.
  const elements = [...drawn.querySelectorAll('span')]
  // Both sides share the count and it only grows, so the text differs from the one shown, '0' at
  // first. React would skip an equal state.
  const content = String(++round)
  const duration = await timed(async () => {
    for (let index = 0; index < WIDGETS; index++) {
      change(index, content)
      // Gives updates in the microtask queue their turn before the rectangle is read, which forces
      // the layout.
      await Promise.resolve()
      elements[index]!.getBoundingClientRect()
    }
  })
  if (elements.some((element) => element.textContent !== content)) throw new Error('not shown')
  return duration
}

let ourPage: Element | undefined

const drawWithPlayer = () =>
  drawWork(
    ids.map((id, index) => {
      const { x, y } = places[index]!
      return text(id, { title: id, at: [x, y], size: [40, 40], content: '0' })
    }),
  )

let barePage: Element | undefined
const setters: ((content: string) => void)[] = []

function BareText({ index }: { index: number }) {
  const [content, setContent] = useState('0')
  // A layout effect runs as part of the commit, so the setter is there as soon as the text is in
  // the page. React keeps the setter the same, so `index` is enough to depend on.
  useLayoutEffect(() => {
    setters[index] = setContent
  }, [index])
  const { x: left, y: top } = places[index]!
  const style = { left, top, width: 40, height: 40, overflow: 'hidden' }
  return (
    <div className="text-view" data-role="WIDGET" style={style}>
      <span>{content}</span>
    </div>
  )
}

const drawBare = () =>
  draw(
    <div className="screen-view">
      <div className="screen-view-inner">
        {ids.map((id, index) => (
          <BareText key={id} index={index} />
        ))}
      </div>
    </div>,
  )

export const widgetChange: Comparison = {
  what: `one of ${WIDGETS} widgets changes, until the page shows it`,
  against: "the view library alone, the text in that widget's state",
  wanted: 1.4,
  ours: () =>
    changeAll((ourPage ??= drawWithPlayer()), (index, content) =>
      setTextWidgetContent(ids[index]!, content),
    ),
  // `flushSync` renders before it returns, so the new text is in the page when `changeAll` asks
  // for the layout.
  bare: () =>
    changeAll((barePage ??= drawBare()), (index, content) =>
      flushSync(() => setters[index]!(content)),
    ),
}
