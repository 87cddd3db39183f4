import { beforeEach, expect, test, vi } from 'vitest'

import { getProperty } from '#player/runtime/widgetProperties.ts'
// Loaded before the tests begin: on a busy machine that takes its time.
import '#player/device/widgets/qrScanner/readQrCode.ts'
import { hearWidgetEvents, openWorkWithInstances } from '../deviceWidgets.ts'
import { toviShell } from '../inShell.ts'
import { runProgram, watchLog, widgetRecord } from '../openWork.ts'

const MAKER = widgetRecord({
  id: 'QRCODE_WIDGET_1',
  // Programs may set colours in any form.
  attributes: { dark: 'navy', light: 'rgba(255, 255, 255, 0)', margin: 2 },
})
const SCANNER = widgetRecord({ id: 'QR_SCANNER_WIDGET_1' })

openWorkWithInstances([MAKER, SCANNER])
const made = hearWidgetEvents(MAKER, 'onDataUrlSuccess')
const heard = hearWidgetEvents(SCANNER, 'onScanSuccess', 'onScanError')
const call = ({ id }: typeof MAKER, method: string, ...values: unknown[]) =>
  runProgram(`return Tovi.callMethod('${id}', '${method}', ...${JSON.stringify(values)})`)

beforeEach(() => {
  made.length = heard.length = 0
})

test.each([
  ['你好，世界！', '你好，世界！'],
  [0, '0'],
  [['a', 1], 'a,1'],
])('the code made of %j is read back', async (text, content) => {
  await call(MAKER, 'textToDataUrl', text)
  await expect.poll(() => made).toHaveLength(1)
  const picture = made[0]![2]
  expect(getProperty(MAKER.id, 'image')).toBe(picture)
  await call(SCANNER, 'scanImage', picture)
  await expect.poll(() => heard).toEqual([['onScanSuccess', SCANNER.id, content]])
})

/** Where the dark part of the picture begins and ends in a row through its upper squares, and its colour. */
async function darkPartOf(picture: unknown) {
  const image = new Image()
  image.src = picture as string
  await image.decode()
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = image.width
  const context = canvas.getContext('2d')!
  context.drawImage(image, 0, 0)
  const { data } = context.getImageData(0, 102, image.width, 1)
  const dark = Array.from({ length: image.width }, (_, x) => x).filter((x) => data[4 * x + 1]! < 99)
  return [dark[0], dark[dark.length - 1]! + 1, [...data.slice(4 * dark[0]!, 4 * dark[0]! + 3)]]
}

test('each code has the looks of its call, and a margin in pixels', async () => {
  const set = (key: string, value: unknown) =>
    runProgram(`Tovi.setProperty('${MAKER.id}', '${key}', ${JSON.stringify(value)})`)
  set('light', '#ffffff')
  set('margin', 100)
  set('dark', '#ff0000')
  await call(MAKER, 'textToDataUrl', '一')
  set('dark', '#0000ff')
  await call(MAKER, 'textToDataUrl', '二')
  await expect.poll(() => made).toHaveLength(2)
  expect(await Promise.all(made.map(([, , picture]) => darkPartOf(picture)))).toEqual([
    [100, 200, [255, 0, 0]],
    [100, 200, [0, 0, 255]],
  ])
})

test('a text without a code tells why', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const log = watchLog()
  await call(MAKER, 'urlToDataUrl', '')
  await call(MAKER, 'urlToDataUrl', 'a'.repeat(5000))
  await expect
    .poll(() => log.map(({ message }) => message))
    .toEqual(['QRCODE_WIDGET.textIsEmpty', 'QRCODE_WIDGET.tooLongText'])
  expect(getProperty(MAKER.id, 'image')).toBe('')
})

test.each([
  [
    'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7',
    '未找到二维码',
  ],
  ['no picture of the work', '未知错误'],
])('the picture %s gives an error', async (picture, error) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  await call(SCANNER, 'scanImage', picture)
  await expect.poll(() => heard).toEqual([['onScanError', SCANNER.id, error]])
})

const preview = () => document.getElementById('SCANNER_PREVIEW_CONTAINER_ID')
const press = (label: string) =>
  preview()!.querySelector<HTMLElement>(`[aria-label="${label}"]`)!.click()
const shown = () => preview()?.textContent

test('the camera reads a code, and nothing stays on', async () => {
  toviShell.refuse('CAMERA')
  await call(SCANNER, 'scan')
  await expect.poll(() => heard).toEqual([['onScanError', SCANNER.id, '用户未授予相机权限']])
  expect(preview()).toBeNull()
  toviShell.grant('CAMERA')

  await call(SCANNER, 'scan')
  await expect.poll(shown).toBe('请将二维码对准，即可自动扫描')
  press('手电筒')
  await expect.poll(() => toviShell.scanner.isLightOn).toBe(true)
  toviShell.breakScan(6)
  await expect.poll(shown).toBe('网络不佳，二维码识别失败')
  press('返回')
  expect(preview()).toBeNull()
  expect(toviShell.scanner).toEqual({ isCameraOn: false, isLightOn: false })

  await call(SCANNER, 'scan')
  await expect.poll(shown).toBe('请将二维码对准，即可自动扫描')
  toviShell.showCode('tovi')
  expect(preview()).toBeNull()
  expect(toviShell.scanner.isCameraOn).toBe(false)
  expect(heard.slice(1)).toEqual([
    ['onScanError', SCANNER.id, '扫描被取消'],
    ['onScanSuccess', SCANNER.id, 'tovi'],
  ])
})
