import { expect, test, vi } from 'vitest'

import { withContextAsync } from '#player/core/contextStack.ts'
import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import { InvisibleWidget, VisibleWidget } from '#player/runtime/widgetInstances.ts'
import { addWidgetInstance } from '#player/runtime/widgetProperties.ts'
import { registerWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

const instanceProps = (__widgetType: string, __widgetId: string) => ({
  __widgetId,
  __widgetType,
  __width: 100,
  __height: 40,
})

test('an event reaches the handlers of the widget, then those for any widget of the screen', () => {
  openWork([])
  const heard = runProgram(`
    const heard = []
    Tovi.onWidgetEvent('TIMER', 'onTick', 'SCREEN_1', (...args) => heard.push(['any', ...args]))
    Tovi.onWidgetEvent('TIMER', 'onTick', 'TIMER_1', (...args) => heard.push(args))
    return heard
  `)
  new InvisibleWidget(instanceProps('TIMER', 'TIMER_1')).emit('onTick', 3, 'a')
  expect(heard).toEqual([
    [3, 'a'],
    ['any', 'TIMER_1', 3, 'a'],
  ])
})

test('widgets of ours log a message of their package, extension widgets their own text', async () => {
  const log = watchLog()
  const dialer = new InvisibleWidget(instanceProps('PHONE_DIALER_WIDGET', 'PHONE_DIALER_WIDGET_1'))
  const dice = new VisibleWidget(instanceProps('EXTENSION_DICE', 'EXTENSION_DICE_1'))
  const block = { blockId: 'b1', blockType: 'widget_method', screenId: 'SCREEN_1' }
  await withContextAsync(async () => {
    dialer.widgetWarn('phoneNumberNotEmpty')
    dice.widgetLog('六点', { count: 6 })
  }, block)
  expect(log).toEqual([
    {
      type: 'warning',
      msgType: 'EXTENSION_WIDGET_MESSAGE_TYPE',
      widgetId: 'PHONE_DIALER_WIDGET_1',
      widgetType: 'PHONE_DIALER_WIDGET',
      message: 'PHONE_DIALER_WIDGET.phoneNumberNotEmpty',
      values: {},
      screenId: 'SCREEN_1',
      blockId: 'b1',
    },
    {
      type: 'log',
      msgType: 'EXTENSION_WIDGET_MESSAGE_TYPE',
      widgetId: 'EXTENSION_DICE_1',
      widgetType: 'EXTENSION_DICE',
      message: '六点',
      values: { count: 6 },
      screenId: '',
      blockId: '',
    },
  ])
})

test('setProps passes over a refused value and ends at an exception', () => {
  registerWidgetTypeEntry({
    type: 'EXTENSION_DICE',
    code: '',
    types: {
      type: 'EXTENSION_DICE',
      icon: '',
      title: '',
      isInvisibleWidget: false,
      properties: [{ key: 'faces', label: '', valueType: 'number' }],
      methods: [],
      events: [],
    },
  })
  openWork([widgetRecord({ id: 'EXTENSION_DICE_1' })])
  class Dice extends VisibleWidget {
    set fragile(_: unknown) {
      throw new Error('broken')
    }
  }
  const dice = new Dice(instanceProps('EXTENSION_DICE', 'EXTENSION_DICE_1'))
  addWidgetInstance('EXTENSION_DICE_1', dice)
  const log = watchLog()
  const logError = vi.spyOn(console, 'error').mockReturnValue()

  dice.setProps({ faces: 'six', name: 'd6', fragile: 1, color: '#fff' })
  expect(log).toMatchObject([{ message: '%{TOVI_player/argNotNumber}' }])
  expect(logError.mock.calls).toEqual([['setProps error', new Error('broken')]])
  expect(getWidgetRecord('EXTENSION_DICE_1')?.attributes).toEqual({ name: 'd6' })
})
