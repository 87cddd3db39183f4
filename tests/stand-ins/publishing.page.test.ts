// An app goes to people who only play it: on their phones, and on computers.
import { readFile } from 'node:fs/promises'

import type { Page } from 'playwright'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'

import { projectWith } from '../editor/tasks/smallProject.ts'
import { widgetRecord } from '../player/openWork.ts'
import { press } from './editorPages.ts'
import { startPages } from './startPages.ts'

let pages: Awaited<ReturnType<typeof startPages>>
beforeAll(async () => {
  const wasmBinary = await readFile('node_modules/zxing-wasm/dist/reader/zxing_reader.wasm')
  prepareZXingModule({ overrides: { wasmBinary: wasmBinary.buffer as ArrayBuffer } })
  pages = await startPages()
})
afterAll(() => pages.stop())

const startPublishing = async (page: Page) => {
  await page.getByText('Tovi', { exact: true }).click()
  await press(page, '发布作品')
}
const openOnPhone = async (address: string) => {
  const viewport = { width: 390, height: 844 }
  const page = await pages.browser.newPage({ viewport, isMobile: true, hasTouch: true })
  await page.goto(address)
  return page
}

test('a phone that scans the code plays the app, and a computer shows it in a phone', async () => {
  const page = await pages.browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.goto(`${pages.address}editor/?sample=wheel`)
  await page.locator('.frame').first().waitFor()
  const addresses: string[] = []
  page.on('request', (request) => addresses.push(request.url()))
  await startPublishing(page)
  await page.locator('.publish input').fill('午饭')
  await page.locator('.publish textarea').fill('转出来的都好吃')
  await press(page, '发布')
  await page.getByText('npm start -- --host').waitFor()
  expect(await page.getByAltText('二维码').count()).toBe(0)
  await press(page, '关闭')
  expect(await page.locator('.title input').inputValue()).toBe('午饭')
  await page.getByText('已保存').waitFor()
  // The service knows only works that are saved.
  expect(addresses.filter((address) => address.includes('/work/PROJECT'))).toEqual([])

  const { port } = new URL(pages.address)
  await page.route('**/network-address', (route) =>
    route.fulfill({ json: `http://network.localhost:${port}` }),
  )
  await startPublishing(page)
  await expect.poll(() => page.locator('.publish input').inputValue()).toBe('午饭')
  await press(page, '发布')
  const [code] = await readBarcodes(await page.getByAltText('二维码').screenshot())
  expect(code!.text).toBe(await page.locator('.publish input').inputValue())
  expect(new URL(code!.text).hostname).toBe('network.localhost')

  const phone = await openOnPhone(code!.text)
  await phone.getByText('转一转').tap()
  expect(await phone.title()).toBe('午饭')

  await page.goto(code!.text)
  await page.getByText('转出来的都好吃').waitFor()
  await page.frameLocator('iframe').getByText('转一转').click()
})

test('one reads once that a cloud database has other data for those who play', async () => {
  const page = await pages.browser.newPage({ viewport: { width: 1280, height: 800 } })
  await page.goto(`${pages.address}editor/`)
  const attributes = { cloudDbId: 7, name: '留言簿' }
  const database = widgetRecord({ id: 'CLOUD_DB_WIDGET_1', isGlobalWidget: true, attributes })
  const project = projectWith([], {
    globalWidgetIds: [database.id],
    globalWidgets: { [database.id]: database },
  })
  await page.getByText('Tovi', { exact: true }).click()
  const buffer = Buffer.from(JSON.stringify(project))
  await page
    .locator('.work-menu input[type=file]')
    .setInputFiles({ name: 'work', mimeType: '', buffer })
  await expect.poll(() => page.locator('.title input').inputValue()).toBe('钟')
  await startPublishing(page)
  await press(page, '取消')
  await startPublishing(page)
  await press(page, '继续发布')
  await press(page, '关闭')
  await startPublishing(page)
  await page.locator('.publish input').waitFor()
})

test('a computer that gets only some parts of an app’s page asks to load it again', async () => {
  const page = await pages.browser.newPage()
  await page.route('**/ShownPhone-*', (route) => route.abort())
  await page.goto(`${pages.address}editor/player/1`)
  await expect
    .poll(() => page.getByRole('alert').allInnerTexts())
    .toEqual([expect.stringContaining('刷新')])
})

test('who opens the page of an app that nobody has published reads it there', async () => {
  const phone = await openOnPhone(`${pages.address}editor/player/1`)
  await expect.poll(() => phone.getByRole('alert').innerText()).toContain('还没有发布')
})
