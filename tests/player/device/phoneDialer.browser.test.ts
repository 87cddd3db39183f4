import { beforeEach, expect, test, vi } from 'vitest'

import { shellPlugin } from '#player/core/shellPlugins.ts'

import { hearWidgetEvents, openWorkWithInstances } from '../deviceWidgets.ts'
import { toviShell } from '../inShell.ts'
import { runProgram, widgetRecord } from '../openWork.ts'

const dialer = (id: string) =>
  widgetRecord({ id: `PHONE_DIALER_WIDGET_${id}`, attributes: { phoneNumber: '10086' } })

openWorkWithInstances([dialer('1'), dialer('2')])
const heard = hearWidgetEvents(
  dialer('1'),
  'onReceivePhoneCall',
  'onConnectReceivePhoneCall',
  'onPhoneCallStart',
  'onPhoneCallEnd',
)
const call = (id: string) =>
  runProgram(`return Tovi.callMethod('PHONE_DIALER_WIDGET_${id}', 'callNumber')`)

beforeEach(() => {
  toviShell.hangUp()
  toviShell.calledNumbers.length = 0
  heard.length = 0
})

test('calls that come in are told to every dialer, also how they ended', () => {
  toviShell.ring()
  toviShell.hangUp()
  toviShell.ring()
  toviShell.answerCall()
  // Some phones say everything twice.
  toviShell.answerCall()
  toviShell.hangUp()
  const both = (event: string, ...values: unknown[]) =>
    ['1', '2'].map((id) => [event, `PHONE_DIALER_WIDGET_${id}`, ...values])
  expect(heard).toEqual([
    ...both('onReceivePhoneCall'),
    ...both('onPhoneCallEnd', 1),
    ...both('onReceivePhoneCall'),
    ...both('onConnectReceivePhoneCall'),
    ...both('onPhoneCallEnd', 2),
  ])
})

test('a call of our own runs alone, and its end makes way for the next, even at once', async () => {
  toviShell.ring()
  toviShell.answerCall()
  toviShell.hangUp()
  heard.length = 0
  const redial = `Tovi.onWidgetEvent('PHONE_DIALER_WIDGET', 'onPhoneCallEnd', 'PHONE_DIALER_WIDGET_1',
    () => { if (!globalThis.redialled) Tovi.callMethod('PHONE_DIALER_WIDGET_1', 'callNumber'); globalThis.redialled = true })`
  runProgram(redial)

  await call('1')
  await call('2')
  await expect.poll(() => heard).toEqual([['onPhoneCallStart', 'PHONE_DIALER_WIDGET_1']])
  expect(toviShell.calledNumbers).toEqual(['10086'])
  toviShell.hangUp()
  // 3 on both: the call that came in before is over.
  expect(heard.slice(1)).toEqual([
    ['onPhoneCallEnd', 'PHONE_DIALER_WIDGET_1', 3],
    ['onPhoneCallEnd', 'PHONE_DIALER_WIDGET_2', 3],
  ])
  await expect.poll(() => toviShell.calledNumbers).toHaveLength(2)
})

test('after a refused permission the user reads why, and the next call goes out', async () => {
  toviShell.refuse('CALL_PHONE')
  await call('1')
  await expect.poll(() => toviShell.toasts).toEqual(['应用需要开启电话权限'])
  toviShell.grant('CALL_PHONE')
  await call('2')
  expect(toviShell.calledNumbers).toEqual(['10086'])
})

test('a phone that reports no states calls again when the user is back in the app', async () => {
  const plugin = shellPlugin('cordova.plugins.phonedialer')
  const dial = vi.spyOn(plugin, 'call').mockImplementation(() => {})
  await call('1')
  await call('1')
  expect(dial).toHaveBeenCalledOnce()
  toviShell.resume()
  await call('1')
  expect(dial).toHaveBeenCalledTimes(2)
  dial.mockRestore()
})
