import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { getImageNaturalSize } from '#base/files.ts'
import { hasRoomFor, listStoredKeys, removeStoredTexts } from '#base/storage.ts'
import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import * as Tovi from '#player/operations.ts'

import { startServices } from '../../../services.ts'
import { openWork, watchLog, widgetRecord } from '../../openWork.ts'

const services = await startServices()

const PNG = 'data:image/png;base64,iVBORw0KGgo='
const DOCUMENT = 'NEW_LOCAL_STORAGE_WIDGET_1'
const field = (key: string, value: unknown) => ({
  id: `DOC_KEY_${key}`,
  key,
  value,
  type: 'number',
})
const widgetMap = {
  [DOCUMENT]: widgetRecord({
    id: DOCUMENT,
    attributes: { fields: [field('a', 1), field('b', 'x'), field('', 0)] },
  }),
}

let log: RuntimeLogRecord[]
let shown: unknown[]

beforeEach(() => {
  removeStoredTexts(listStoredKeys())
  openWork([])
  Tovi.initializeLocalStorage('12', widgetMap)
  log = watchLog()
  shown = []
  vi.spyOn(window, 'postMessage').mockImplementation(({ data }) => void shown.push(data))
})
afterEach(() => void vi.restoreAllMocks())

const read = (key: unknown) => Tovi.getLocalDocumentFieldItem('12', DOCUMENT, key)
const set = (key: unknown, value: unknown) =>
  Tovi.setLocalDocumentFieldItem('12', DOCUMENT, key, value)
const keys = () => Tovi.getLocalDocumentAllFieldKeys('12', DOCUMENT)
const logged = () => log.map(({ message }) => message.replace(/^%{TOVI_player\/(.*)}$/, '$1'))

test('a document begins with its fields, and keeps what was stored at later starts', () => {
  expect([keys(), read('a'), read('b')]).toEqual([['a', 'b'], 1, 'x'])
  void set('a', 5)
  void set(7, 'seven')
  Tovi.initializeLocalStorage('12', widgetMap)
  expect([keys(), read('a'), read('7')]).toEqual([['a', 'b', '7'], 5, 'seven'])
  expect(logged()).toEqual([])
  expect(shown.at(-1)).toMatchObject({
    screenId: 'SCREEN_1',
    tab: 'NEW_LOCAL_STORAGE_WIDGET',
    id: DOCUMENT,
    value: [{ key: 'a', value: 5 }, {}, { key: '7', value: 'seven', type: 'string' }],
  })
})

test('documents of the oldest form are read, and unreadable ones begin anew', () => {
  const name = Tovi.generateDocumentName('12', DOCUMENT)
  localStorage.setItem(name, '{"old":true}')
  expect(read('old')).toBe(true)
  expect(JSON.parse(localStorage.getItem(name)!)).toMatchObject([{ key: 'old', type: 'string' }])

  for (const unreadable of ['{"old":', '5', '']) {
    localStorage.setItem(name, unreadable)
    expect(read('a')).toBe('')
    Tovi.initializeLocalStorage('12', widgetMap)
    expect(read('a')).toBe(1)
  }
})

test('what can be no key or value is told to the author', () => {
  vi.spyOn(console, 'error').mockReturnValue()
  void set(true, 1)
  void set('a', true)
  expect([read('a'), read('none'), read(undefined)]).toEqual([1, '', ''])
  expect(logged()).toEqual([
    'localStorageInvalidKeyType',
    'localStorageInvalidValueType',
    'keyNotExists',
    'keyNotExists',
  ])
  expect(shown).toEqual([])
})

test('items can be removed one by one or all at once, and set again', () => {
  Tovi.removeLocalDocumentFieldItem('12', DOCUMENT, 'a')
  Tovi.removeLocalDocumentFieldItem('12', DOCUMENT, 'a')
  expect(logged()).toEqual(['keyNotExists'])
  expect(shown).toMatchObject([
    { tab: '', value: [{ key: 'b' }] },
    { tab: '', value: [{ key: 'b' }] },
  ])
  Tovi.clearLocalDocumentAllFieldItems('12', DOCUMENT)
  expect(shown.at(-1)).toMatchObject({ tab: 'NEW_LOCAL_STORAGE_WIDGET', value: '[]' })
  expect(Tovi.getLocalDocumentFieldKeyCount('12', DOCUMENT)).toBe(0)
  void set('b', 2)
  expect(Tovi.checkIfDocumentFieldKeyExists('12', DOCUMENT, 'b')).toBe(true)
})

test("removing a work's documents leaves those of other works, and none can be made by setting", () => {
  Tovi.initializeLocalStorage('123', widgetMap)
  Tovi.unsetLocalStorage('12')
  void set('a', 1)
  expect(Object.keys(localStorage)).toEqual([Tovi.generateDocumentName('123', DOCUMENT)])
  expect(logged()).toEqual([])
})

test('a picture is stored by its public address, unless its key changed during the upload', async () => {
  await set('a', PNG)
  expect(read('a')).toMatch(/^http.*\.png\?hash=/)

  await services.fail('POST /', { status: 500 })
  vi.spyOn(console, 'error').mockReturnValue()
  await set('a', PNG)
  expect(read('a')).toBe(PNG)

  const uploads = [set('a', PNG), set('b', PNG)]
  void set('a', 'newer')
  Tovi.removeLocalDocumentFieldItem('12', DOCUMENT, 'b')
  shown = []
  await Promise.all(uploads)
  expect([keys(), read('a'), shown]).toEqual([['a'], 'newer', []])
})

test('a chosen photo outlives the page also when its upload fails, and leaves room for much else', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const failNextUploads = (count: number) =>
    services.fail('GET /otter/rumple/cdn/token/1', 'drop', count)
  await failNextUploads(2)
  const canvas = new OffscreenCanvas(1500, 3000)
  canvas.getContext('2d')
  const photo = URL.createObjectURL(await canvas.convertToBlob())
  await set('a', photo)
  const kept = String(read('a'))
  expect(kept).toMatch(/^data:image\/jpeg/)
  expect(await getImageNaturalSize(kept)).toEqual({ width: 500, height: 1000 })

  const video = URL.createObjectURL(new Blob(['no picture']))
  await set('b', video)
  expect(read('b')).toBe(video)

  await set('a', kept)
  expect(read('a')).toMatch(/^http.*\.jpeg\?hash=/)

  // The last room of a full phone is for other things.
  const filler = ' '.repeat(500_000)
  while (hasRoomFor(filler.length)) localStorage.setItem(`${localStorage.length}`, filler)
  await failNextUploads(1)
  await set('a', photo)
  await set('b', 5)
  expect([read('a'), read('b'), log.length]).toEqual([photo, 5, 1])
})

test('without room on the phone the value holds for this run, and both user and author hear of it', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await set('a', 5)
  expect(read('a')).toBe(5)
  expect(log).toMatchObject([{ type: 'error', widgetId: DOCUMENT }])
  expect(document.querySelector('[role=alert]')?.textContent).toContain('存储空间已满')
  expect(shown).toEqual([])
  Tovi.initializeLocalStorage('13', widgetMap)
  expect(Tovi.getLocalDocumentFieldItem('13', DOCUMENT, 'a')).toBe(1)
  expect(error).toHaveBeenCalledOnce()
})
