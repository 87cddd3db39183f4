/*
 * Types 200 letters into one input among 299 texts, on a page drawn by the player and on one in
 * bare React. Each page is drawn on its side's first run and kept. `typeInto` does the same to
 * both, and compares the field's value at the end.
 */
import { useState } from 'react'

import { text, textInput } from '../../samples/source/widgets.ts'
import { timed, type Comparison } from '../comparison.ts'
import { draw, drawWork } from '../drawWork.tsx'

const WIDGETS = 300
const LETTERS = 200

/**
 * Ten in a row, below the input, which is 40 high: index 23 lies at x = 108 and y = 80.
 */
const others = Array.from({ length: WIDGETS - 1 }, (_, index) => ({
  id: `TEXT_WIDGET_${index}`,
  x: (index % 10) * 36,
  y: 40 + Math.floor(index / 10) * 20,
}))

/** Types letter by letter, and waits for each until the page is laid out. */
async function typeInto(drawn: Element): Promise<number> {
  const field = drawn.querySelector('input')!
  field.focus()
  // The first letter replaces what an earlier run left, so the field ends with exactly 200 letters
  // again.
  field.select()
  const duration = await timed(async () => {
    for (let letter = 0; letter < LETTERS; letter++) {
      // Goes the way of real keys, unlike a text that is set.
      document.execCommand('insertText', false, 'a')
      // Lets updates that wait in the microtask queue run before the layout is asked for.
      await Promise.resolve()
      // Reading a rectangle makes the browser lay the page out now, within the measured time.
      field.getBoundingClientRect()
    }
  })
  if (field.value !== 'a'.repeat(LETTERS)) throw new Error(`shows ${field.value}`)
  return duration
}

let ourPage: Element | undefined

const drawWithPlayer = () =>
  drawWork([
    textInput('INPUT_WIDGET_1', { title: '输入框1', at: [0, 0], size: [360, 40] }),
    ...others.map(({ id, x, y }) =>
      text(id, { title: id, at: [x, y], size: [40, 40], content: '0' }),
    ),
  ])

let barePage: Element | undefined

function BareInput() {
  // The state lives in this component, so a letter renders it again but not the texts beside it.
  const [value, setValue] = useState('')
  return (
    <div className="input-view" data-role="WIDGET" style={{ width: 360, height: 40 }}>
      <div className="input-field">
        <input value={value} onChange={(event) => setValue(event.target.value)} />
      </div>
    </div>
  )
}

const drawBare = () =>
  draw(
    <div className="screen-view">
      <div className="screen-view-inner">
        <BareInput />
        {others.map(({ id, x, y }) => (
          <div
            key={id}
            className="text-view"
            data-role="WIDGET"
            style={{ left: x, top: y, width: 40, height: 40, overflow: 'hidden' }}
          >
            <span>0</span>
          </div>
        ))}
      </div>
    </div>,
  )

export const typing: Comparison = {
  what: `typing ${LETTERS} letters into one input among ${WIDGETS} widgets, until the page shows each`,
  against: "the view library alone, the text in that input's state",
  wanted: 1.5,
  ours: () => typeInto((ourPage ??= drawWithPlayer())),
  bare: () => typeInto((barePage ??= drawBare())),
}
