import { expect, test } from 'vitest'

import type { PackagedWork } from '#work/records.ts'

import todo from '../../samples/todo.json'
import { playWork } from '../player/playWork.ts'
import { tap, tapQuickly, writeInto } from '../touch.ts'

async function openList() {
  const { document } = await playWork(structuredClone(todo) as unknown as PackagedWork)
  const find = (id: string) => document.getElementById(id)!
  const rows = () =>
    [1, 2, 3, 4, 5, 6].flatMap((position) => {
      const row = find(`TEXT_WIDGET_row${position}`)
      return row.checkVisibility({ visibilityProperty: true }) ? [row.textContent] : []
    })
  const progress = () => find('TEXT_WIDGET_progress').textContent
  const add = async (deed: string) => {
    await writeInto(find('INPUT_WIDGET_deed').querySelector('input')!, deed)
    await tap(find('BUTTON_WIDGET_add'))
  }
  const close = () => document.defaultView!.frameElement!.remove()
  return { find, rows, progress, add, close }
}

test('deeds are written, done and removed, and the phone remembers them', async () => {
  localStorage.clear()
  const { find, rows, progress } = await openList()
  await expect.poll(progress).toBe('做完 1 / 3 件')

  const field = find('INPUT_WIDGET_deed').querySelector('input')!
  await tap(find('BUTTON_WIDGET_add'))
  await expect.poll(() => find('INPUT_WIDGET_deed').textContent).toBe('先写一件小事')
  await writeInto(field, '看荷花')
  await expect.poll(() => find('INPUT_WIDGET_deed').textContent).toBe('')
  await tap(find('BUTTON_WIDGET_add'))
  await expect.poll(progress).toBe('做完 1 / 4 件')
  expect(field.value).toBe('')

  await tap(find('SWITCH_WIDGET_row4'))
  await expect.poll(progress).toBe('做完 2 / 4 件')
  await tapQuickly([find('BUTTON_WIDGET_row2'), find('BUTTON_WIDGET_row2')])
  await expect.poll(rows).toEqual(['给阳台的花浇水', '给外婆打个电话', '看荷花'])
  await expect.poll(progress).toBe('做完 2 / 3 件')

  await expect.poll(() => JSON.stringify(localStorage)).not.toContain('图书馆')
  const again = await openList()
  await expect.poll(again.rows).toEqual(rows())
  await tap(again.find('SWITCH_WIDGET_row2'))
  await expect.poll(again.progress).toBe('都做完了，花也开了')
})

test('an older tab of the list keeps what newer ones have changed', async () => {
  localStorage.clear()
  const older = await openList()
  await expect.poll(older.progress).toBe('做完 1 / 3 件')
  const newer = await openList()
  await tap(newer.find('BUTTON_WIDGET_row1'))
  await newer.add('看荷花')
  await expect.poll(newer.progress).toBe('做完 0 / 3 件')
  newer.close()

  // Another deed has moved there: it is shown, and stays.
  await tap(older.find('BUTTON_WIDGET_row2'))
  await expect.poll(older.rows).toEqual(['把书还给图书馆', '给外婆打个电话', '看荷花'])
  await older.add('买菜')
  await expect.poll(older.rows).toHaveLength(4)
  older.close()

  const again = await openList()
  await expect.poll(again.rows).toEqual(['把书还给图书馆', '给外婆打个电话', '看荷花', '买菜'])
})
