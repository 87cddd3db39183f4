/*
 * Renders a date picker field in its editing state and checks whether a click on its box reaches
 * the button inside. The listener sits on that button, so it counts just the clicks that got
 * through.
 */
import { createRoot } from 'react-dom/client'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'

import { DatePickerField } from '#player/widgets/datePicker/DatePickerView.tsx'

import { widgetRecord } from '../openWork.ts'

test('in the editor a field opens only when the editor lets it be clicked', async () => {
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  onTestFinished(() => root.unmount())
  const widget = widgetRecord({ id: 'DATE_PICKER_WIDGET_1' })
  root.render(<DatePickerField widget={widget} isBeingEdited onDatePickerChange={() => {}} />)
  // React may render after `render` has returned, so the box is waited for.
  await expect.poll(() => document.getElementById(widget.id)).toBeTruthy()
  const box = document.getElementById(widget.id)!
  const clicks: EventTarget[] = []
  box.querySelector('button')!.addEventListener('click', ({ target }) => clicks.push(target!))

  await userEvent.click(box)
  expect(clicks).toHaveLength(0)
  // Set directly on the element, without rendering again, and the next click gets through.
  box.dataset.clickType = 'CLICK'
  await userEvent.click(box)
  expect(clicks).toHaveLength(1)
})
