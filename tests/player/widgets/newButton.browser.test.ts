/*
 * Plays packaged works with buttons in a browser page and checks what was drawn or what a press
 * sets off. The records go through `packagedWork` to `playWork`, and the tests read font sizes,
 * positions and texts from the document it returns. Results that follow a press, such as printed
 * lines and logged errors, are polled for, because they can arrive after the press has returned.
 */
import { expect, test } from 'vitest'

import type { WidgetAttributes } from '#work/records.ts'

import { pressMouseOn } from '../../mouse.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const ID = 'NEW_BUTTON_WIDGET_1'

/**
 * The caller's attributes are spread last, so a case can override `textVisible`.
 */
const button = (attributes: WidgetAttributes, width = 120, height = 40) =>
  widgetRecord({
    id: ID,
    size: { width, height },
    attributes: { textVisible: true, ...attributes },
  })

test('the text grows with the button, within its limits', async () => {
  // Heights of 40, 60 and 200 give 16px, 24px and 80px, which is 0.4 of the height. A
  // `maxFontSize` of 60 cuts the 80 to 60, but with `textVisible` as the string 'false' the same
  // limit leaves 80.
  const cases: [width: number, height: number, attributes: WidgetAttributes, fontSize: string][] = [
    [120, 40, { maxFontSize: 60 }, '16px'],
    [360, 200, { maxFontSize: 60 }, '60px'],
    [360, 200, { maxFontSize: 60, textVisible: 'false' }, '80px'],
    [36, 36, { textVisible: false }, '12px'],
    [120, 60, { backgroundMode: 'IMAGE' }, '24px'],
  ]
  const widgets = cases.map(([width, height, attributes], index) => ({
    ...button(attributes, width, height),
    id: `NEW_BUTTON_WIDGET_${index}`,
  }))
  const { document, window } = await playWork(packagedWork(widgets))
  const fontSizes = widgets.map(
    ({ id }) => window.getComputedStyle(document.getElementById(id)!).fontSize,
  )
  expect(fontSizes).toEqual(cases.map(([, , , fontSize]) => fontSize))
})

test('a text aligned to the right stands before its icon', async () => {
  const widget = button({ text: '好', textAlign: 'right', iconVisible: true, iconId: 'i' })
  const { document } = await playWork(
    packagedWork([widget], { iconFileMap: { i: { id: 'i', name: 'i', cdnUrl: 'data:,' } } }),
  )
  // The icon comes first among the children even though it is drawn to the right of the text.
  const [icon, text] = [...document.getElementById(ID)!.children].map((part) =>
    part.getBoundingClientRect(),
  )
  expect(icon!.left - text!.right).toBe(8)
  expect(icon!.right).toBe(10 + 120 - 12)
})

test('a colour that can not be read is reported once, however often the button is drawn', async () => {
  const { log, document } = await playWork(
    packagedWork([button({ textColor: 'rot', text: 'a' })], {
      blockCode: `Tovi.onButtonPress('${ID}', async () => {
        Tovi.setWidgetAttribute('${ID}', 'text', 'b')
        Tovi.setWidgetAttribute('${ID}', 'iconColor', 'blau')
      })`,
    }),
  )
  const errors = () => log.filter(({ type }) => type === 'error')
  await expect.poll(errors).toHaveLength(1)
  document.getElementById(ID)!.click()
  // The click redraws the button while `textColor` is still 'rot'. Only 'blau' may add an error,
  // so the count goes from 1 to 2; reporting 'rot' again would make it 3.
  await expect.poll(errors).toHaveLength(2)
  expect(errors()[1]).toMatchObject({ message: 'player/colorError', widgetId: ID })
  expect(document.getElementById(ID)!.textContent).toBe('b')
})

test('a mouse at the edge presses in while it is down, and out when it is let go', async () => {
  const { printed, document } = await playWork(
    packagedWork([button({})], {
      blockCode: `for (const press of ['PressIn', 'PressOut', 'Press']) {
        Tovi['onButton' + press]('${ID}', async () => Tovi.consoleLog('', '', press))
      }`,
    }),
  )
  const release = await pressMouseOn(document.getElementById(ID)!)
  // Neither PressOut nor Press may be printed while the mouse button is still down.
  await expect.poll(printed).toEqual(['PressIn'])
  await release()
  await expect.poll(printed).toEqual(['PressIn', 'PressOut', 'Press'])
})
