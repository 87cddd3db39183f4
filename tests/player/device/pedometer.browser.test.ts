import { expect, test, vi } from 'vitest'

import { hearWidgetEvents, openWorkWithInstances } from '../deviceWidgets.ts'
import { toviShell } from '../inShell.ts'
import { runProgram, widgetRecord } from '../openWork.ts'

const PEDOMETER = widgetRecord({ id: 'PEDOMETER_WIDGET_1', attributes: { stepCount: 0 } })

openWorkWithInstances([PEDOMETER])
const heard = hearWidgetEvents(
  PEDOMETER,
  'onStepCountChange',
  'onPedometerNotAvailable',
  'onPedometerPermissionFail',
)
const call = (method: string) =>
  runProgram(`return Tovi.callMethod('${PEDOMETER.id}', '${method}')`)
const isCounting = () => expect.poll(toviShell.isCountingSteps).toBe(true)
const counts = () => heard.splice(0).map(([, , steps]) => steps)

test('steps count from the start, go on after a pause and begin anew after a reset', async () => {
  await call('startStepUpdate')
  await isCounting()
  toviShell.walk(4)
  toviShell.walk(0)
  toviShell.walk(6)
  expect(counts()).toEqual([4, 10])

  await call('stopStepUpdate')
  toviShell.walk(5)
  await call('startStepUpdate')
  await isCounting()
  // Only the second reading tells where the pause ended.
  toviShell.walk(0)
  toviShell.walk(1)
  toviShell.walk(3)
  expect(counts()).toEqual([15, 18])

  await call('resetStepCount')
  await isCounting()
  toviShell.walk(2)
  expect(counts()).toEqual([0, 2])
})

test.each([
  [{ hasStepCounter: false }, ['onPedometerNotAvailable']],
  [{ isCountingAllowed: false }, ['onPedometerPermissionFail']],
  [{ isBroken: true }, ['onPedometerNotAvailable', 'onPedometerPermissionFail']],
  [{ startFailure: { code: 3 } }, ['onPedometerPermissionFail']],
])('a phone that does not count says why: %j', async (fault, events) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  heard.length = 0
  const sound = { hasStepCounter: true, isCountingAllowed: true, isBroken: false }
  toviShell.setStepCounter({ ...sound, ...fault })
  await call('startStepUpdate')
  await expect.poll(() => heard.map(([event]) => event)).toEqual(events)
})
