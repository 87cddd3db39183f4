import { expect, test, vi } from 'vitest'

import * as Tovi from '#player/operations.ts'

import { openWork, widgetRecord } from '../openWork.ts'

test('handlers run in order, as often as they were registered, and not when added meanwhile', () => {
  const calls: string[] = []
  const twice = () => calls.push('twice')
  const adds = () => {
    calls.push('adds')
    Tovi.onButtonPress('A', () => calls.push('added'))
  }
  Tovi.onButtonPress('A', twice)
  Tovi.onButtonPress('A', adds)
  Tovi.onButtonPress('A', twice)
  Tovi.emitButtonPress('A')
  Tovi.removeEventListener('PRESS', 'A', twice)
  expect(calls).toEqual(['twice', 'adds', 'twice'])
  Tovi.emitButtonPress('A')
  expect(calls.slice(3)).toEqual(['adds', 'twice', 'added'])
})

test('a widget event reaches the widget and the screen shown when it began', () => {
  openWork([widgetRecord({ id: 'BUTTON_WIDGET_1' })])
  const calls: unknown[][] = []
  const listen = (id: string) =>
    Tovi.onWidgetEvent('BUTTON_WIDGET', 'onPress', id, (...args: unknown[]) => {
      calls.push([id, ...args])
      // A handler that goes elsewhere doesn't change who hears of the event.
      Tovi.handleScreenNavigator('SCREEN_2')
    })
  ;['BUTTON_WIDGET_1', 'SCREEN_1', 'SCREEN_2'].forEach(listen)
  void Tovi.emitWidgetEvent('BUTTON_WIDGET', 'onPress', 'BUTTON_WIDGET_1', 5)
  expect(calls).toEqual([
    ['BUTTON_WIDGET_1', 5],
    ['SCREEN_1', 'BUTTON_WIDGET_1', 5],
  ])

  calls.length = 0
  Tovi.onWidgetEvent('BUTTON_WIDGET', 'onPressLong', 'BUTTON_WIDGET_1', () => calls.push(['no']))
  void Tovi.emitWidgetEventType('BUTTON_WIDGET', 'onPress', 7)
  expect(calls).toEqual([
    ['BUTTON_WIDGET_1', 7],
    ['SCREEN_1', 7],
    ['SCREEN_2', 7],
  ])
})

test('a broadcast comes a little later with its values, one that is waited for at once without', async () => {
  vi.useFakeTimers()
  const calls: unknown[][] = []
  let isDone = false
  Tovi.onCustomEvent('news', async (...args: unknown[]) => {
    calls.push(args)
    await Tovi.AsyncScheduler.sleep(50)
    isDone = true
  })
  const sent = Tovi.emitCustomEvent('news', 1, 2)
  await vi.advanceTimersByTimeAsync(9)
  expect(calls).toEqual([])
  await vi.advanceTimersByTimeAsync(1)
  await sent
  expect(calls).toEqual([[1, 2]])
  expect(isDone).toBe(false)

  const waited = Tovi.emitCustomEventAndWait('news')
  expect(calls).toEqual([[1, 2], []])
  await vi.runAllTimersAsync()
  await waited
  vi.useRealTimers()
})
