/*
 * Operates date and time pickers by touch and compares the field's text, the event's values and
 * what the program reads back from the picker. One set of widgets and one program serve all tests;
 * `playPickers` starts them and returns helpers for opening a dialog and pressing its buttons. The
 * program prints from its handlers, so the printed lines show both the event and the picker's
 * state at that moment.
 */
import { expect, test } from 'vitest'

import { putFingerAt, putFingerOn, tap } from '../../touch.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

/**
 * Months count from 0, so 2 is March. The 31 seconds matter: they tell the picker's stored time
 * from the one in the event.
 */
const MOMENT = new Date(2024, 2, 5, 9, 7, 31).getTime()

/**
 * The second date picker and the second time picker have no `timeStamp` and start empty. That date
 * picker is hidden too, and the text widget is there to open its dialog.
 */
const PICKERS = [
  widgetRecord({
    id: 'DATE_PICKER_WIDGET_1',
    size: { width: 160, height: 40 },
    attributes: { timeStamp: MOMENT },
  }),
  widgetRecord({
    id: 'TIME_PICKER_WIDGET_1',
    position: { x: 10, y: 60 },
    attributes: { timeStamp: MOMENT },
  }),
  widgetRecord({ id: 'DATE_PICKER_WIDGET_2', visible: false }),
  widgetRecord({ id: 'TIME_PICKER_WIDGET_2', position: { x: 10, y: 160 } }),
  widgetRecord({ id: 'TEXT_WIDGET_1', position: { x: 10, y: 110 } }),
]

const PROGRAM = `
  const print = (...values) => Tovi.consoleLog('SCREEN_1', 'b', ...values)
  Tovi.argsOnDatePickerSelectDone('DATE_PICKER_WIDGET_1', async (...chosen) => {
    print(...chosen, Tovi.getDatePickerDate('DATE_PICKER_WIDGET_1'))
  })
  Tovi.argsOnTimePickerSelectDone('TIME_PICKER_WIDGET_1', async (...chosen) => {
    print(...chosen, Tovi.getTimePickerTime('TIME_PICKER_WIDGET_1'))
  })
  Tovi.argsOnTimePickerSelectDone('TIME_PICKER_WIDGET_2', async () => {
    print(Tovi.getTimePickerTime('TIME_PICKER_WIDGET_2'))
  })
  Tovi.onTextPress('TEXT_WIDGET_1', async () => Tovi.openDatePickerDialog('DATE_PICKER_WIDGET_2'))`

async function playPickers() {
  const { document, printed } = await playWork(packagedWork(PICKERS, { blockCode: PROGRAM }))
  const field = (id: string) => document.getElementById(id)!
  const dialog = () => document.querySelector('dialog[open]')
  const open = async (id: string) => {
    await tap(field(id))
    // The dialogs are still on their way at first.
    await expect.poll(dialog).toBeTruthy()
  }
  // The whole text has to match; a search for '5' would otherwise also find '15'.
  const button = (text: string) =>
    [...dialog()!.querySelectorAll('button')].find(({ textContent }) => textContent === text)!
  const choose = (text: string) => tap(button(text))
  return { field, dialog, open, button, choose, printed }
}

test('the program finds the chosen date in the event and in the picker', async () => {
  const { field, dialog, open, choose, printed } = await playPickers()
  const shown = field('date-picker-DATE_PICKER_WIDGET_1')
  expect(shown.textContent).toBe('2024年03月05日')
  await open(shown.id)
  await choose('15')
  // Cancelling drops the 15 that was picked, so the field still shows the 5th.
  await choose('取消')
  await expect.poll(dialog).toBeNull()
  expect(shown.textContent).toBe('2024年03月05日')

  await open(shown.id)
  await choose('15')
  await choose('确定')
  // The first four values come from the event, the last is read from the picker inside the
  // handler, so it holds the new date by then.
  await expect.poll(printed).toEqual(['2024-03-15 2024 3 15 2024-03-15'])
  expect(shown.textContent).toBe('2024年03月15日')
})

test('a time that is confirmed unchanged counts as chosen', async () => {
  const { open, choose, printed } = await playPickers()
  await open('time-picker-TIME_PICKER_WIDGET_1')
  await choose('确定')
  // The event gives 09:07:00 with 0 seconds, while the picker, confirmed unchanged, still reads
  // 09:07:31.
  await expect.poll(printed).toEqual(['09:07:00 9 7 0 09:07:31'])
})

test('an empty picker gives a time without seconds', async () => {
  const { open, choose, printed } = await playPickers()
  await open('time-picker-TIME_PICKER_WIDGET_2')
  await choose('确定')
  await expect.poll(() => printed()[0]).toMatch(/^\d\d:\d\d:00$/)
})

test('a program opens the dialog of a hidden picker', async () => {
  const { field, open, choose } = await playPickers()
  const shown = field('date-picker-DATE_PICKER_WIDGET_2')
  // The hidden picker's field is in the document, but empty.
  expect(shown.textContent).toBe('')
  // The tap lands on the text, whose handler opens the dialog; `open` then waits for it as for any
  // field.
  await open('TEXT_WIDGET_1')
  await choose('确定')
  await expect.poll(() => shown.textContent).toMatch(/^\d{4}年\d\d月\d\d日$/)
})

test('a date can be chosen while a thumb rests beside the dialog', async () => {
  const { open, button, printed } = await playPickers()
  await open('date-picker-DATE_PICKER_WIDGET_1')
  // This finger stays down until the date has been printed. The buttons are pressed by finger 1,
  // so the two touches overlap.
  const liftThumb = await putFingerAt(5, 630)
  for (const text of ['15', '确定']) {
    const lift = await putFingerOn(button(text), 1)
    await lift()
  }
  await expect.poll(printed).toEqual(['2024-03-15 2024 3 15 2024-03-15'])
  await liftThumb()
})
