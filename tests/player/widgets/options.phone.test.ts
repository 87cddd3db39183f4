/*
 * Taps radio and checkbox options in a played work and reads their state from `aria-checked`.
 * `play` wraps the document in helpers that address an option by its place on the page, counted
 * from 0 across all groups. The checks poll, since the page may redraw after a tap has returned.
 */
import { expect, test } from 'vitest'

import type { WidgetRecord } from '#work/records.ts'

import { putFingerOn, tap as tapOn } from '../../touch.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const play = async (...widgets: WidgetRecord[]) => {
  const { log, document } = await playWork(packagedWork(widgets))
  // Queried anew at each call, so a redraw can't leave a test holding old elements.
  const options = () => [...document.querySelectorAll('[aria-checked]')]
  return {
    log,
    checked: () => options().map((option) => option.getAttribute('aria-checked') === 'true'),
    tap: (index: number) => tapOn(options()[index]!),
    // The option's index also serves as the finger's number, which keeps two fingers on different
    // options apart.
    putFinger: (index: number) => putFingerOn(options()[index]!, index),
  }
}

test.each(['BUTTON', 'DEFAULT'])('a tap selects one radio option alone, as %s', async (mode) => {
  const options = [
    { content: '甲', isSelected: true },
    { content: '乙', state: 'disabled' },
    { content: '丙', state: 'correct' },
  ]
  const { log, checked, tap } = await play(
    widgetRecord({ id: 'RADIO_WIDGET_1', attributes: { mode, options } }),
  )
  // Option 0 is selected already and option 1 is disabled, so neither tap is logged. The third one
  // is, with index 3, as the log counts from 1.
  await tap(0)
  await tap(1)
  await tap(2)
  await expect.poll(checked).toEqual([false, false, true])
  expect(log).toMatchObject([{ message: '%{TOVI_player/onRadioSelected}', values: { index: 3 } }])
})

test('taps check an option and take it back, and leave a disabled group alone', async () => {
  const options = [{ content: '甲' }, { content: '乙' }]
  const { checked, tap } = await play(
    widgetRecord({ id: 'CHECKBOX_WIDGET_1', attributes: { options, disabled: true } }),
    widgetRecord({
      id: 'CHECKBOX_WIDGET_2',
      position: { x: 10, y: 200 },
      attributes: { options },
    }),
  )
  // Indexes 0 and 1 belong to the disabled group, 2 and 3 to the other one.
  for (const index of [0, 2, 3]) await tap(index)
  await expect.poll(checked).toEqual([false, false, true, true])
  await tap(2)
  await expect.poll(checked).toEqual([false, false, false, true])
})

test('two thumbs check an option each, the second before the first has left', async () => {
  const options = [{ content: '甲' }, { content: '乙' }, { content: '丙' }]
  const { checked, putFinger } = await play(
    widgetRecord({ id: 'CHECKBOX_WIDGET_1', attributes: { options } }),
  )
  // The array's entries are awaited in turn, so both fingers are down before the first one lifts.
  const lifts = [await putFinger(0), await putFinger(2)]
  for (const lift of lifts) await lift()
  await expect.poll(checked).toEqual([true, false, true])
})
