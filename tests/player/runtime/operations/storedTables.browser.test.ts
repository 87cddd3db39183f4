/*
 * Checks in a real browser how tables last in IndexedDB when photos, other tabs and a full device
 * come into play. Operations change the rows in memory, while photos are turned into JPEG data
 * later, so the tests read the store directly and poll it until the late result is there. The
 * tests share two tables without rows, opened afresh over a cleared store before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'

import * as Tovi from '#player/operations.ts'
import { gridDataStore } from '#services/gridStore.ts'
import type { GridRow } from '#work/records.ts'

import { openWork, widgetRecord } from '../../openWork.ts'

const [diary, found] = ['TABLE_DATA_WIDGET_1', 'TABLE_DATA_WIDGET_2'] as const

beforeEach(async () => {
  await gridDataStore.clear()
  const db = { header: { photo: { field: '照片' }, words: { field: '一句话' } }, data: [] }
  const tables = [diary, found].map((id) => widgetRecord({ id, attributes: { db } }))
  openWork(tables)
  await Tovi.initializeGridMap(Object.fromEntries(tables.map((table) => [table.id, table])))
})
afterEach(() => void vi.restoreAllMocks())

/**
 * The blob is a PNG, the default of convertToBlob, so stored data that begins as a JPEG can only
 * come from a conversion.
 */
async function takePhoto(side: number): Promise<string> {
  const canvas = new OffscreenCanvas(side, side)
  canvas.getContext('2d')!.fillRect(0, 0, side, side / 2)
  return URL.createObjectURL(await canvas.convertToBlob())
}

const isKept = expect.stringMatching(/^data:image\/jpeg/)

test('tables keep photos whose addresses end with the page, and their words at once', async () => {
  const photo = await takePhoto(30)
  const readRow = async (id: string) => (await gridDataStore.get(id))?.data[0]
  Tovi.tableDataInsertLastRow(diary, { photo, words: '今天的云像一条鱼' })
  // Read without polling: the row must be in the store, still with the blob address, before the
  // photo is converted.
  expect(await readRow(diary)).toMatchObject({ photo, words: '今天的云像一条鱼' })
  const video = URL.createObjectURL(new Blob(['no picture']))
  Tovi.tableDataInsertLastRow(found, { photo, video })
  for (const id of [diary, found]) {
    await expect.poll(() => readRow(id)).toMatchObject({ photo: isKept })
  }

  // The program goes on with what it has stored.
  expect(Tovi.tableDataGetValueByColumnAndRow(diary, '照片', 1)).toBe(photo)
  // The rows in memory still hold the blob address, so another write must not put it back over the
  // stored JPEG.
  Tovi.tableDataInsertLastRow(diary, {})
  expect(await readRow(diary)).toMatchObject({ photo: isKept })
})

test('who comes back to an older tab finds what he has written in others', async () => {
  const comeBack = () => document.dispatchEvent(new Event('visibilitychange'))
  const listWords = () => Tovi.tableDataGetColumnData(diary, '一句话')
  const row = (words: string) => ({ rowId: words, words })
  // Writes past the operations, as another tab would, so the rows in memory know nothing of it
  // until the tab comes back.
  const store = (...data: GridRow[]) => gridDataStore.put({ id: diary, header: {}, data })
  await store(row('昨天'), row('今天'))
  comeBack()
  await expect.poll(listWords).toEqual(['昨天', '今天'])

  // Changes that are on their way to the device are newer than what it has, and so are those that it refuses.
  const add = (words: string) => Tovi.tableDataInsertLastRow(diary, { words })
  add('一')
  add('二')
  comeBack()
  add('三')
  // A read requested last gives earlier ones time to finish, so that an overwrite of the new rows
  // would show.
  await gridDataStore.getAll()
  expect(listWords()).toEqual(['昨天', '今天', '一', '二', '三'])
  const told = vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(gridDataStore, 'put').mockRejectedValue(new Error('full'))
  add('四')
  await expect.poll(() => told.mock.calls).toHaveLength(1)
  comeBack()
  await gridDataStore.getAll()
  // These are the five rows from before and 四, which is in memory alone because its write was
  // refused.
  expect(listWords()).toHaveLength(6)
})

test('a photo that is still being made smaller leaves what another tab has written meanwhile', async () => {
  Tovi.tableDataInsertLastRow(diary, { photo: await takePhoto(1000) })
  const { data, ...table } = (await gridDataStore.get(diary))!
  const large = 'x'.repeat(1e6)
  // Goes in while the photo is being converted; writing back the rows as they were before would
  // lose this one.
  await gridDataStore.put({ ...table, data: [...data, { rowId: 'R', words: '另一页', large }] })
  const readRows = async () => (await gridDataStore.get(diary))?.data
  await expect.poll(readRows).toMatchObject([{ photo: isKept }, { words: '另一页' }])
})

test('a photo that the phone has no room for keeps no later words from it', async () => {
  const told = vi.spyOn(console, 'error').mockReturnValue()
  // Taken before the spy replaces it, or the mock would call itself.
  const { value: put } = Object.getOwnPropertyDescriptor(IDBObjectStore.prototype, 'put')!
  let room = 3000
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(function (this: any, table) {
    const request = put.call(this, table)
    // Aborting after the request undoes the write and fails the request, so a table of more than
    // 3000 characters of JSON is not kept.
    if (JSON.stringify(table).length > room) this.transaction.abort()
    return request
  })
  const readRows = async () => (await gridDataStore.get(diary))?.data
  const [small, large] = [await takePhoto(30), await takePhoto(1000)]
  Tovi.tableDataInsertLastRow(diary, { photo: small })
  await expect.poll(readRows).toMatchObject([{ photo: isKept }])
  Tovi.tableDataInsertLastRow(diary, { photo: large })
  await expect.poll(() => told.mock.calls).toHaveLength(1)
  Tovi.tableDataInsertLastRow(diary, { words: '一' })
  // The words are stored beside the bare address of the large photo, whose JPEG does not fit.
  await expect.poll(readRows).toMatchObject([{ photo: isKept }, { photo: large }, { words: '一' }])

  room = Infinity
  Tovi.tableDataInsertLastRow(diary, { words: '二' })
  // With room again, the next change also brings in the JPEG that was refused before.
  await expect.poll(readRows).toMatchObject([{}, { photo: isKept }, {}, { words: '二' }])
})

test('who writes on a full phone hears once that it will be gone', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  vi.spyOn(gridDataStore, 'put').mockRejectedValue(new Error('full'))
  for (const words of ['一', '二']) Tovi.tableDataInsertLastRow(diary, { words })
  const notice = page.getByRole('alert')
  await expect.element(notice).toHaveTextContent('数据只在本次运行中有效')
  await notice.click()
  expect(notice.elements()).toEqual([])
})
