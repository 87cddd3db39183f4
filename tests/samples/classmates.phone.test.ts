import { expect, test } from 'vitest'
import { cdp } from 'vitest/browser'

import { gridDataStore } from '#services/gridStore.ts'
import type { PackagedWork } from '#work/records.ts'

import classmates from '../../samples/classmates.json'
import { playWork } from '../player/playWork.ts'
import { tap, writeInto } from '../touch.ts'

async function openBook() {
  const { document } = await playWork(structuredClone(classmates) as unknown as PackagedWork)
  const names = () =>
    [...document.querySelectorAll('[id^="TEXT_WIDGET_titleSlot"]')].map((one) => one.textContent)
  const find = async (selector: string) => {
    await expect.poll(() => document.querySelector(selector), { message: selector }).toBeTruthy()
    return document.querySelector<HTMLInputElement>(selector)!
  }
  const tapOn = async (selector: string) => tap(await find(selector))
  const write = async (field: string, text: string) => {
    const input = await find(`#INPUT_WIDGET_${field} input`)
    await writeInto(input, '')
    input.select()
    await cdp().send('Input.insertText', { text })
  }
  return {
    names,
    tapOn,
    write,
    close: () => document.defaultView!.frameElement!.remove(),
    comeBack: () => document.dispatchEvent(new Event('visibilitychange')),
  }
}

test('classmates are found, added, changed and wiped, and the phone remembers them', async () => {
  await gridDataStore.clear()
  const { names, tapOn, write } = await openBook()
  await expect.poll(names).toHaveLength(8)

  await tapOn('#BUTTON_WIDGET_add')
  await write('name', '许多多')
  await write('memory', '总在窗边画飞机')
  await tapOn('#NEW_BUTTON_WIDGET_save')
  await expect.poll(names).toHaveLength(9)

  await write('search', '飞机')
  await expect.poll(names).toEqual(['许多多'])
  await tapOn('.list-row')
  await write('name', '许多')
  await tapOn('#NEW_BUTTON_WIDGET_save')
  await expect.poll(names).toEqual(['许多'])

  await write('search', '仓鼠')
  await expect.poll(names).toEqual(['何晓晓'])
  await tapOn('.list-row')
  await tapOn('#NEW_BUTTON_WIDGET_remove')
  await expect.poll(names).toEqual(['没有找到'])

  const again = await openBook()
  await expect.poll(again.names).toHaveLength(8)
  expect(again.names()).toContain('许多')
  expect(again.names()).not.toContain('何晓晓')
})

test('an older tab changes the one whom it shows, though another has wiped somebody above', async () => {
  await gridDataStore.clear()
  const older = await openBook()
  await expect.poll(older.names).toHaveLength(8)
  await older.tapOn('.list-row:nth-child(2)')
  await older.write('name', '周一鸣')
  const newer = await openBook()
  await expect.poll(newer.names).toHaveLength(8)
  await newer.tapOn('.list-row')
  await newer.tapOn('#NEW_BUTTON_WIDGET_remove')
  await expect.poll(newer.names).toHaveLength(7)
  newer.close()

  older.comeBack()
  await older.write('name', '周二鸣')
  await older.tapOn('#NEW_BUTTON_WIDGET_save')
  await expect.poll(older.names).toHaveLength(7)
  expect(older.names().slice(0, 2)).toEqual(['周二鸣', '苏果果'])
})
