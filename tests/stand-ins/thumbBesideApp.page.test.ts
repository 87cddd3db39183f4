import type { Locator, Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'

import { packagedWork, widgetRecord } from '../player/openWork.ts'
import { listViewer, tableWidget } from '../player/widgets/listViewerWork.ts'
import { press } from './editorPages.ts'
import { startPages } from './startPages.ts'

let pages: Awaited<ReturnType<typeof startPages>>
beforeAll(async () => {
  pages = await startPages()
})
afterAll(() => pages.stop())

const text = widgetRecord({ id: 'TEXT_WIDGET_1', attributes: { content: '0' } })
const field = widgetRecord({ id: 'INPUT_WIDGET_1', position: { x: 130, y: 10 } })
const slider = widgetRecord({
  id: 'SLIDER_WIDGET_1',
  position: { x: 30, y: 70 },
  size: { width: 300, height: 20 },
  attributes: { value: 0, minValue: 0, maxValue: 100, step: 1, color: '#000000ff' },
})
const canvas = widgetRecord({
  id: 'CANVAS_WIDGET_1',
  position: { x: 0, y: 110 },
  size: { width: 360, height: 100 },
})
const friends = Array.from({ length: 30 }, (_, index) => `同学${index}`)
const list = listViewer({}, { position: { x: 0, y: 220 } })
const countUp = `async () =>
  Tovi.setTextWidgetContent('${text.id}', Number(Tovi.getTextWidgetContent('${text.id}')) + 1)`
const work = {
  ...packagedWork([text, field, slider, canvas, ...list, tableWidget(...friends)], {
    blockCode: `
      Tovi.onTextPress('${text.id}', ${countUp})
      Tovi.argsOnCanvasPress('${canvas.id}', ${countUp})`,
  }),
  title: '班级',
  userInfo: {},
}

test.each([
  ['the first page', '', undefined, undefined],
  ['the page of a published app', 'editor/player/7', undefined, undefined],
  ["the editor's page", 'editor/', '运行', undefined],
  ["the editor's blocks, which it has moved,", 'editor/', '运行', { x: 300, y: 500 }],
])('on %s an app hears one hand while the thumb of the other rests beside it', async (...where) => {
  const [, path, button, thumb] = where
  const viewport = { width: 1024, height: 768 }
  const page = await pages.browser.newPage({ viewport, hasTouch: true, isMobile: true })
  const published = { data: { kzbc_url: `${pages.address}samples/cat.json` } }
  await page.route('**/work/7/load', (route) => route.fulfill({ json: published }))
  for (const address of ['**/samples/cat.json', '**/service/compile?*']) {
    await page.route(address, (route) => route.fulfill({ json: work }))
  }
  await page.goto(pages.address + path)
  if (button) await press(page, button)
  const app = page.locator('iframe').contentFrame()
  await app.locator('canvas').waitFor()

  const slide = await restThumb(page, thumb)
  const counted = () => app.locator(`#${text.id}`).innerText()
  await slide(app.locator(`#${text.id}`))
  await expect.poll(counted).toBe('1')
  await slide(app.locator('canvas'))
  await expect.poll(counted).toBe('2')
  const value = () => app.getByRole('slider').getAttribute('aria-valuenow').then(Number)
  await slide(app.locator('.slider-handle'), 150)
  await expect.poll(value).toBeGreaterThan(40)
  await slide(app.locator('.list-row').nth(4), 0, -150)
  const scrolled = () => app.locator('.list-viewer').evaluate((element) => element.scrollTop)
  await expect.poll(scrolled).toBeGreaterThan(100)
  const name = app.locator(`#${field.id}`).getByRole('textbox')
  await slide(name)
  await page.keyboard.type('小新')
  await expect.poll(() => name.inputValue()).toBe('小新')
})

/** Below the phone, unless told otherwise. Gives what slides a finger of the other hand over an element, or taps it. */
async function restThumb(page: Page, place?: { x: number; y: number }) {
  const session = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', id: number, x: number, y: number) =>
    session.send('Input.dispatchTouchEvent', { type, touchPoints: [{ id, x, y }] })
  const phone = (await page.locator('.phone-screen').boundingBox())!
  const { x: thumbX, y: thumbY } = place ?? { x: phone.x + 20, y: phone.y + phone.height + 15 }
  await touch('touchStart', 0, thumbX, thumbY)
  if (place) await touch('touchMove', 0, thumbX + 20, thumbY)
  return async (target: Locator, wayX = 0, wayY = 0) => {
    const { x, y } = (await target.boundingBox())!
    await touch('touchStart', 1, x + 5, y + 5)
    for (const part of [0.2, 0.4, 0.6, 0.8, 1]) {
      await touch('touchMove', 1, x + 5 + wayX * part, y + 5 + wayY * part)
    }
    await touch('touchEnd', 1, x + 5 + wayX, y + 5 + wayY)
  }
}
