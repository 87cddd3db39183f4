/*
 * Checks the slider's arithmetic and its program operations without drawing anything. `stopNear`
 * is called directly with pixels, while the operations run as program text on an opened work,
 * after which the test reads back the slider's state, its log or its events.
 */
import { expect, test } from 'vitest'

import { stopNear } from '#player/widgets/slider/sliderModel.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

// 47 of 200 pixels is 23.5 and goes to 20. The maximum can be reached even when no step lands on
// it: 10 in steps of 3, or 100 in steps of 7. Pixels before the bar give the minimum, and a range
// of no width gives its single value. 0.3 has to be exact, though 3 * 0.1 is slightly more in
// floating point.
test.each([
  // offset, bar, range and step: the value under the pointer
  [47, 200, [0, 100, 10], 20],
  [200, 200, [0, 100, 10], 100],
  [95, 100, [0, 10, 3], 9],
  [100, 100, [0, 10, 3], 10],
  [240, 240, [0, 100, 7], 100],
  [-5, 200, [20, 100, 10], 20],
  [30, 100, [0, 1, 0.1], 0.3],
  [60, 100, [5, 5, 1], 5],
])('%d of %d pixels on a slider of %j gives %d', (offset, length, range, value) => {
  const [minValue, maxValue, step] = range as [number, number, number]
  expect(stopNear(offset, length, { minValue, maxValue, step }).value).toBe(value)
})

const IN_RANGE = 'sliderValueOutOfRange'
const PAST_VALUE = 'sliderMaxValueOrMinValueOutOfRange'

// The state is minimum, value, maximum. 100.4 is stored as 100, but 100.5 is refused. A maximum of
// 49.9 is refused too, as it lies below the value of 50, while a minimum of exactly 50 is allowed.
// A maximum of 0 breaks two rules and logs both messages.
test.each<[string, string, number[], string[]]>([
  ['setSliderWidgetValue', '100.4', [0, 100, 100], []],
  ['setSliderWidgetValue', '100.5', [0, 50, 100], [IN_RANGE]],
  ['setSliderWidgetValue', 'NaN', [0, 50, 100], [IN_RANGE]],
  ['setSliderWidgetValue', '"60"', [0, 50, 100], ['argNotNumber']],
  ['setSliderWidgetMaxValue', '60.4', [0, 50, 60], []],
  ['setSliderWidgetMaxValue', '49.9', [0, 50, 100], [PAST_VALUE]],
  ['setSliderWidgetMaxValue', '0', [0, 50, 100], ['sliderMaxValueEqualMinValue', PAST_VALUE]],
  ['setSliderWidgetMinValue', '50', [50, 50, 100], []],
  ['setSliderWidgetMinValue', 'NaN', [0, 50, 100], [PAST_VALUE]],
])('%s(%s) on a slider at 50 of 0 to 100 leaves %j', (operation, value, state, messages) => {
  const attributes = { minValue: 0, value: 50, maxValue: 100 }
  openWork([widgetRecord({ id: 'SLIDER_WIDGET_1', attributes })])
  const log = watchLog()
  // The escaped backticks form a template inside the program. The empty name gives
  // `getSliderWidgetValue`, so the values come back in the order the table uses.
  const result = runProgram(`
    Tovi.${operation}('SLIDER_WIDGET_1', ${value})
    return ['Min', '', 'Max'].map((name) => Tovi[\`getSliderWidget\${name}Value\`]('SLIDER_WIDGET_1'))`)
  expect(result).toEqual(state)
  expect(log.map(({ message }) => message)).toEqual(messages.map((id) => `%{TOVI_player/${id}}`))
})

test('a value that a program sets passes for a whole slide, unless it says otherwise', () => {
  openWork([
    widgetRecord({ id: 'SLIDER_WIDGET_1', attributes: { minValue: 0, value: 50, maxValue: 100 } }),
  ])
  // The end handler is registered first but heard last, so the order comes from the slider. 50.2
  // amounts to the present 50 and tells nothing, 60.4 is told as 60 three times, and 70 stays
  // silent because of the `false`.
  const events = runProgram(`
    const events = []
    for (const name of ['EndToSlide', 'StartToSlide', 'Change']) {
      Tovi['argsOnSliderWidget' + name]('SLIDER_WIDGET_1', (value) => events.push(name + value))
    }
    for (const value of [50.2, 60.4]) Tovi.setSliderWidgetValue('SLIDER_WIDGET_1', value)
    Tovi.setSliderWidgetValue('SLIDER_WIDGET_1', 70, false)
    return events`)
  expect(events).toEqual(['StartToSlide60', 'Change60', 'EndToSlide60'])
})
