import { beforeEach, expect, test } from 'vitest'

import { gridDataStore } from '#services/gridStore.ts'
import type { WidgetRecord } from '#work/records.ts'

import { tap } from '../../touch.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'
import { LIST, listViewer, TABLE, tableWidget } from './listViewerWork.ts'

const OLD_LIST = 'LIST_VIEWER_WIDGET_1'
const TITLE = `TEXT_WIDGET_title_${LIST}`

/** Runs a block's text whenever somebody taps on the button below the lists. */
const BUTTON = widgetRecord({
  id: 'TEXT_WIDGET_button',
  position: { x: 10, y: 560 },
  attributes: { content: '改' },
})
const whenTapped = (program: string) =>
  `Tovi.onTextPress('${BUTTON.id}', async () => { ${program} });`

async function play(widgets: WidgetRecord[], blockCode = '') {
  const played = await playWork(packagedWork([...widgets, BUTTON], { blockCode }))
  const { document, log } = played
  const rowTexts = (id = LIST) =>
    [...document.querySelectorAll<HTMLElement>(`#${id} .list-row`)].map((row) => row.innerText)
  const tapText = (text: string) =>
    tap([...document.querySelectorAll('span')].find(({ textContent }) => textContent === text)!)
  const messages = () =>
    log.map(({ message, widgetId, values }) => {
      const text = message.replace(/^%{TOVI_player\/(.*)}$/, '$1').trim()
      return [text, widgetId, values?.index].filter((one) => one !== undefined && one !== '')
    })
  return { ...played, rowTexts, tapText, messages }
}

const addRow = `Tovi.tableDataInsertLastRow('${TABLE}', { COLUMN_a: '小新' });`

const printPresses = [LIST, `${LIST}_titleSlot`, OLD_LIST]
  .map(
    (target) =>
      `Tovi.onListViewerPress('${target}', (row) => Tovi.consoleLog('S', 'b', '${target}', '<' + row + '>'));`,
  )
  .join('')

beforeEach(() => gridDataStore.clear())

test('a press on a title is told by the text, the slot and the row', async () => {
  const { document, tapText, messages } = await play(
    [tableWidget('小明', '小红', '小兰'), ...listViewer()],
    printPresses,
  )
  await tapText('小兰')
  await expect
    .poll(messages)
    .toEqual([
      ['onWidgetPress', TITLE],
      [`${LIST}_titleSlot <3>`],
      [`${LIST} <3>`],
      ['onListViewerIndexPress', LIST, 3],
    ])
  expect(document.getElementById(`${TITLE}_2`)?.textContent).toBe('小兰')
})

test('a disabled list tells no presses but those of its texts', async () => {
  const { document, tapText, messages } = await play(
    [tableWidget('小明'), ...listViewer({ disabled: true })],
    printPresses,
  )
  await tapText('小明')
  await tap(document.getElementById(LIST)!)
  await tapText('改')
  await expect.poll(messages).toEqual([
    ['onWidgetPress', TITLE],
    ['onWidgetPress', BUTTON.id],
  ])
  const { color } = getComputedStyle(document.getElementById(`${TITLE}_0`)!)
  expect(color).toBe('rgb(124, 124, 124)')
})

test('an empty table shows the template once, and nothing in older lists', async () => {
  const low = { id: OLD_LIST, position: { x: 10, y: 420 }, size: { width: 300, height: 100 } }
  const { document, rowTexts, tapText, messages } = await play(
    [tableWidget(), ...listViewer(), ...listViewer({}, low)],
    printPresses + whenTapped(addRow),
  )
  expect([rowTexts(), rowTexts(OLD_LIST)]).toEqual([['标题'], []])
  await tapText('标题')
  await tap(document.getElementById(OLD_LIST)!)
  await expect
    .poll(messages)
    .toEqual([
      ['onWidgetPress', TITLE],
      [`${LIST}_titleSlot <1>`],
      [`${LIST} <1>`],
      ['onListViewerIndexPress', LIST, 1],
      [`${OLD_LIST} <>`],
      ['onWidgetPress', OLD_LIST],
    ])
})

test('lists follow their table, older ones only with the next change of their own', async () => {
  const low = { id: OLD_LIST, position: { x: 10, y: 420 }, size: { width: 300, height: 100 } }
  const { rowTexts, tapText } = await play(
    [tableWidget('小明'), ...listViewer(), ...listViewer({}, low)],
    whenTapped(`if (Tovi.tableDataGetRowLength('${TABLE}') === 1) { ${addRow} }
      else Tovi.setListViewerWidgetHeight('${OLD_LIST}', 120)`),
  )
  await tapText('改')
  await expect.poll(rowTexts).toEqual(['小明', '小新'])
  expect(rowTexts(OLD_LIST)).toEqual(['小明'])
  await tapText('改')
  await expect.poll(() => rowTexts(OLD_LIST)).toEqual(['小明', '小新'])
})

test('a row shows what the program changed for it, and the own picture of a slot for a missing one', async () => {
  const { document, rowTexts, tapText, log } = await play(
    [tableWidget('小明', '小红'), ...listViewer()],
    whenTapped(`
      Tovi.setListViewerChildWidgetAttribute('${LIST}', 2, 'titleSlot', 'color', '#ff0000')
      Tovi.setListViewerChildWidgetAttribute('${LIST}', 2, 'titleSlot', 'content', 0)
      Tovi.setListViewerChildWidgetAttribute('${LIST}', 2, 'avatarSlot', 'fileId', '没有.png')`),
  )
  await tapText('改')
  await expect.poll(rowTexts).toEqual(['小明', '0'])
  const colours = [0, 1].map(
    (row) => getComputedStyle(document.getElementById(`${TITLE}_${row}`)!).color,
  )
  expect(colours).toEqual(['rgb(51, 51, 51)', 'rgb(255, 0, 0)'])
  const pictures = [...document.querySelectorAll<HTMLImageElement>(`#${LIST} img`)]
  expect(new Set(pictures.map(({ src }) => src)).size).toBe(1)
  const told = log.filter(({ message }) => message === 'ListViewerWidget.imageNotExists')
  expect(told).toMatchObject([{ type: 'error', widgetId: LIST }])
})

test('of a long table only the rows near the display are in the page, and a change draws its row alone', async () => {
  const names = Array.from({ length: 2000 }, (_, index) => `第${index + 1}人`)
  const { document, rowTexts, tapText } = await play(
    [tableWidget(...names), ...listViewer()],
    whenTapped(`Tovi.tableDataSetValueByColumnAndRow('${TABLE}', 1, 2000, '改名')`),
  )
  const list = document.getElementById(LIST)!
  expect(rowTexts()[0]).toBe('第1人')
  await expect
    .poll(() => {
      list.scrollTop = list.scrollHeight
      return rowTexts().pop()
    })
    .toBe('第2000人')
  await expect.poll(() => rowTexts().length).toBeLessThan(100)

  const changedRows: unknown[] = []
  new MutationObserver((records) => {
    const rows = records.map(({ target }) => target.parentElement?.closest('.list-row'))
    changedRows.push(...rows.filter(Boolean))
  }).observe(list, { subtree: true, childList: true, characterData: true, attributes: true })
  await tapText('改')
  await expect.poll(() => rowTexts().pop()).toBe('改名')
  expect(changedRows).toEqual([[...list.querySelectorAll('.list-row')].pop()])
})

test('a changed table is there again when the work is played anew', async () => {
  const widgets = [tableWidget('小明'), ...listViewer()]
  const first = await play(widgets, whenTapped(addRow.repeat(3)))
  await first.tapText('改')
  await expect.poll(first.rowTexts).toHaveLength(4)
  first.window.location.reload()
  const second = await play(widgets)
  expect(second.rowTexts()).toEqual(['小明', '小新', '小新', '小新'])
})
