import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'

import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const options = [{ content: 'a' }, { content: 'b' }]
const range = { value: 9, minValue: 0, maxValue: 10, step: 3 }

test('who has no more than keys, as on a television, fills in a form', async () => {
  const { document } = await playWork(
    packagedWork([
      widgetRecord({ id: 'INPUT_WIDGET_1' }),
      widgetRecord({ id: 'RADIO_WIDGET_1', attributes: { options } }),
      widgetRecord({ id: 'CHECKBOX_WIDGET_1', attributes: { options } }),
      widgetRecord({ id: 'SWITCH_WIDGET_1', attributes: { value: false } }),
      widgetRecord({ id: 'SLIDER_WIDGET_1', attributes: range }),
      widgetRecord({ id: 'SLIDER_WIDGET_2', attributes: { ...range, direction: 'VERTICAL' } }),
    ]),
  )
  document.querySelector('input')!.focus()
  await userEvent.keyboard('{Tab}{Tab}{Enter}{Tab}{Enter}{Tab}[Space]{Tab}{Enter}')
  const chosen = [...document.querySelectorAll('[aria-checked]')].map((one) => one.ariaChecked)
  expect(chosen).toEqual(['false', 'true', 'true', 'true', 'true'])

  const values = () =>
    [...document.querySelectorAll('[role=slider]')].map((one) => one.ariaValueNow)
  // The maximum is no whole step away.
  await userEvent.keyboard('{Tab}{ArrowRight}{ArrowRight}{ArrowUp}{Tab}{ArrowDown}{ArrowRight}')
  await expect.poll(values).toEqual(['10', '6'])
  await userEvent.keyboard('{ArrowUp}{ArrowUp}{ArrowDown}')
  await expect.poll(values).toEqual(['10', '9'])
})
