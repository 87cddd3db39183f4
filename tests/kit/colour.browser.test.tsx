/*
 * Tests the colour picker and the palette in a real browser: typed values, dragging, the shared
 * history of used colours, placement at an edge, touch, and sampling from the screen. openPalettes
 * renders palettes over a small store that only records actions, and collects what their callbacks
 * report. A report pairs a colour with whether it is still held, that is, not final yet. Closing
 * is reported apart, and the palettes stay rendered after it, so one test can go on using them.
 */
import { createRef, useState } from 'react'
import { Provider } from 'react-redux'
import { legacy_createStore, type UnknownAction } from 'redux'
import { expect, onTestFinished, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { ToviColorPicker } from '#kit/colour/ToviColorPicker.tsx'
import { ToviPalette, type ToviPaletteHandle } from '#kit/colour/ToviPalette.tsx'

import { sendMouse } from '../mouse.ts'
import { tap } from '../touch.ts'
import { show } from './show.ts'

const HALF_BLUE = '#2699FF80'

// A HEX entry keeps the alpha 80 of the start colour, even if it brings its own, as 'Ff000012'
// does. Three digits need the '#', and an entry that doesn't parse reports nothing. R, H and S
// give an alpha of ff, and A is held within its range: 150 gives ff and -5 gives 00.
test.each([
  ['HEX', '#f00', '#FF000080'],
  ['HEX', 'ff0000', '#FF000080'],
  ['HEX', 'Ff000012', '#FF000080'],
  ['HEX', 'ff0', undefined],
  ['HEX', '#ff', undefined],
  ['R', '0', '#0099ffff'],
  ['R', 'x', undefined],
  ['S', '1', '#fcfeffff'],
  ['S', '50', '#80c3ffff'],
  ['H', '0', '#ff2626ff'],
  ['A', '150', '#2699ffff'],
  ['A', '-5', '#2699ff00'],
])('%s %s turns a half transparent blue into %s', async (label, text, result) => {
  const onChange = vi.fn<(color: string) => void>()
  const place = show(<ToviColorPicker color={HALF_BLUE} handleColorChange={onChange} />)
  // HEX is shown at first. One arrow leads back to the RGB fields, the other on to those with H, S
  // and A.
  const [toLast, toNext] = place.querySelectorAll('.tovi-platte-toggle-color-type')
  if ('RGB'.includes(label)) await userEvent.click(toLast!)
  else if (label !== 'HEX') await userEvent.click(toNext!)
  const field = [...place.querySelectorAll('label')].find(
    ({ textContent }) => textContent === label,
  )
  await userEvent.fill(field!.querySelector('input')!, text)
  // When the handler was never called, lastCall is undefined, which matches the rows without a
  // result.
  expect(onChange.mock.lastCall?.[0]).toBe(result)
})

test('a grey keeps its hue while it is dragged back to a colour', async () => {
  function Picker() {
    const [color, setColor] = useState('#26ff2680')
    return <ToviColorPicker color={color} handleColorChange={setColor} />
  }
  const place = show(<Picker />)
  const area = place.querySelector('.react-colorful__saturation')!
  const field = place.querySelector<HTMLInputElement>('label input')!
  // The left edge has no saturation, so the colour becomes a grey, whose hex text holds no hue.
  await userEvent.click(area, { position: { x: 0, y: 70 } })
  // Back near the top right corner the colour has to be green again, with the alpha 80. A hue
  // worked out anew from the grey would be 0, which gives a red.
  await userEvent.click(area, { position: { x: 240, y: 1 } })
  expect(field.value).toMatch(/^#0.F.0.80$/)
})

/**
 * The values serve as keys too, so they have to differ from one another.
 */
function openPalettes(...values: string[]) {
  const sent: UnknownAction[] = []
  const reports: [string, boolean][] = []
  const closed: string[] = []
  const store = legacy_createStore((_, action: UnknownAction) => {
    // Redux sends actions of its own, whose types begin with '@@'; they would spoil the
    // comparisons.
    if (!action.type.startsWith('@@')) sent.push(action)
    return {}
  })
  const palette = createRef<ToviPaletteHandle>()
  const place = show(
    <Provider store={store}>
      {values.map((value) => (
        <ToviPalette
          key={value}
          ref={palette}
          value={value}
          onChange={(color, isHeld) => reports.push([color, isHeld])}
          onClose={(color) => closed.push(color)}
        />
      ))}
    </Provider>,
  )
  // Takes the first match in the document, so with two palettes it is the first one that gets
  // clicked.
  const swatch = (color: string) =>
    place.querySelector(`.tovi-palette-body [aria-label="${color}"]`)!
  // One list for each palette, with the colours read from the labels of its entries.
  const histories = () =>
    [...place.querySelectorAll('.tovi-palette-history-color-list')].map((list) =>
      [...list.children].map((used) => used.getAttribute('aria-label')),
    )
  return { place, sent, reports, closed, swatch, histories, palette }
}

// A wheel turn, since a press might hit something.
const turnWheelOutside = () =>
  document.body.dispatchEvent(new WheelEvent('wheel', { bubbles: true }))

test('the colour chosen last comes first in the history of all palettes', async () => {
  const { swatch, sent, reports, closed, histories } = openPalettes('#000000ff', '#FFFFFFFF')
  const [first] = histories()[0]!
  await userEvent.click(swatch('#2699FFFF'))
  await userEvent.click(swatch('#2699FFFF'))
  // The second click on the same swatch changes nothing and isn't reported again.
  expect(reports).toEqual([['#2699FFFF', false]])
  turnWheelOutside()
  // Both palettes close at the wheel turn, and each passes its own colour. The untouched one gives
  // its starting value. Sorting makes the order of closing irrelevant.
  expect(closed.sort()).toEqual(['#2699FFFF', '#FFFFFFFF'])
  expect(sent).toContainEqual({ type: 'HIDE_BLOCK_PALETTE' })
  // The second palette shows the new colour too, though it was chosen in the first.
  await expect.poll(histories).toEqual([
    ['#2699FFFF', first],
    ['#2699FFFF', first],
  ])

  const others = ['#FC8C04FF', '#FADB14FF', '#37E547FF', '#11D5B1FF', '#9179EAFF', '#F6669BFF']
  for (const color of [...others, '#2699FFFF', '#FD6060FF', '#7C7C7CFF']) {
    await userEvent.click(swatch(color))
    turnWheelOutside()
  }
  // Nine different colours fill the history and push out the older entry. '#2699FFFF' was used
  // before, but moves to its new place instead of appearing twice.
  const newest = ['#7C7C7CFF', '#FD6060FF', '#2699FFFF', ...others.reverse()]
  await expect.poll(() => histories()[0]).toEqual(newest)
})

test('dragged colours are told apart from the final one', async () => {
  const { place, reports, closed } = openPalettes('#000000ff')
  const moreColors = place.querySelector('.tovi-palette-more-color')!
  await userEvent.click(moreColors)
  await expect.poll(() => document.querySelector('.react-colorful__saturation')).toBeTruthy()
  // The upper left corner of the area is white: no saturation, full brightness. Dragging there
  // from 10 pixels to the right should end in '#ffffffff'.
  const { x, y } = document.querySelector('.react-colorful__saturation')!.getBoundingClientRect()
  await sendMouse('mousePressed', x + 10, y)
  await sendMouse('mouseMoved', x, y)
  await sendMouse('mouseReleased', x, y)
  await expect.poll(() => reports.slice(-1)).toEqual([['#ffffffff', true]])
  // Even the release of the mouse isn't final, since the user may drag again while the picker is
  // open.
  expect(reports.every(([, isHeld]) => isHeld)).toBe(true)
  expect(closed).toEqual([])

  // Closing the picker with its own button settles the colour, so the last one is reported again,
  // now as final.
  await userEvent.click(moreColors, { position: { x: 3, y: 10 } })
  expect(reports.slice(-1)).toEqual([['#ffffffff', false]])
  await expect.poll(() => document.querySelector('.react-colorful')).toBeNull()
})

test('all of the picker can be seen, also from a small card at the edge', async () => {
  const { place } = openPalettes('#000000ff')
  // A card that scrolls would cut off a picker placed plainly inside it, and the picker is larger
  // than the room that is left.
  place.style.cssText = 'width: 200px; height: 330px; margin-left: 150px; overflow: auto'
  await userEvent.click(place.querySelector('.tovi-palette-more-color')!)
  const picker = place.querySelector('.tovi-palette-picker')!
  const { left, right, top, bottom } = picker.getBoundingClientRect()
  // Points 20 pixels inside the corners, clear of rounded edges. elementFromPoint gives what is on
  // top there, so a corner that is covered, clipped or outside the window yields false.
  const corners = [left + 20, right - 20].flatMap((x) => [top + 20, bottom - 20].map((y) => [x, y]))
  const seen = corners.map(([x, y]) => picker.contains(document.elementFromPoint(x!, y!)))
  expect(seen).toEqual([true, true, true, true])
})

test('the tap that opens a palette does not close it', async () => {
  const onClose = vi.fn<() => void>()
  const store = legacy_createStore(() => ({}))
  function OpenedByFinger() {
    const [isOpen, setOpen] = useState(false)
    // The end of the touch renders the palette, and the browser then sends a mouse press for the
    // same tap. That press lands on the field, outside the palette, and must not count as a press
    // elsewhere.
    return (
      <Provider store={store}>
        <div onTouchEnd={() => setOpen(true)}>colour field</div>
        {isOpen && <ToviPalette onClose={onClose} />}
      </Provider>
    )
  }
  const place = show(<OpenedByFinger />)
  const presses = vi.fn<() => void>()
  place.addEventListener('mousedown', presses)
  await tap(place.querySelector('div')!)
  // Waits for that late press, since a check made before it would pass without proving anything.
  await expect.poll(() => presses.mock.calls.length).toBe(1)
  expect(place.querySelector('.tovi-palette')).toBeTruthy()
  expect(onClose).not.toHaveBeenCalled()
})

test('a colour from the screen has capitals, and a browser without a sampler says so', async () => {
  const { place, sent, reports } = openPalettes('#000000ff')
  // The whole descriptor is kept, so that the property can be put back just as it was for later
  // tests.
  const sampler = Object.getOwnPropertyDescriptor(window, 'EyeDropper')
  onTestFinished(() => {
    if (sampler) Object.defineProperty(window, 'EyeDropper', sampler)
  })
  await userEvent.click(place.querySelector('.tovi-palette-more-color')!)
  const button = () => document.querySelector('.tovi-palette-icon-picker-box')!
  await expect.poll(button).toBeTruthy()

  Reflect.deleteProperty(window, 'EyeDropper')
  await userEvent.click(button())
  const message = '请使用高于95版本的谷歌浏览器吸色'
  expect(sent).toEqual([{ type: 'SHOW_COMMON_TOAST_INFO', payload: { message } }])
  expect(reports).toEqual([])

  const open = () => Promise.resolve({ sRGBHex: '#12abef' })
  // A plain function, because the sampler is called with new, which an arrow function doesn't
  // allow. The object it returns takes the place of the new instance.
  Object.assign(window, {
    EyeDropper: vi.fn<() => object>(function () {
      return { open }
    }),
  })
  await userEvent.click(button())
  // The sampled text is put in capitals, gets no alpha, and is final at once.
  await expect.poll(() => reports).toEqual([['#12ABEF', false]])
})
