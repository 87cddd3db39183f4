import { beforeEach, describe, expect, test, vi } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { InvisibleWidget, VisibleWidget } from '#player/runtime/widgetInstances.ts'
import { addWidgetInstance } from '#player/runtime/widgetProperties.ts'
import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'
import { registerWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import { openWork, runProgram, watchLog, widgetRecord } from '../openWork.ts'

const VISIBLE = 'EXTENSION_GAUGE_1'
const HIDDEN = 'EXTENSION_CLOCK_1'

let log: RuntimeLogRecord[]

beforeEach(() => {
  vi.restoreAllMocks()
  register('EXTENSION_GAUGE', {
    isInvisibleWidget: false,
    properties: [
      {
        key: '__width',
        label: '',
        valueType: 'number',
        validators: { greaterThan: 36, lessThan: { value: 360 } },
      },
      { key: 'name', label: '名称', valueType: 'string', validators: { maxLength: 3 } },
      {
        key: 'level',
        label: '水位',
        valueType: 'number',
        validators: { isInteger: true, lessThan: { value: 10, message: '太高了' } },
      },
      { key: 'color', label: '颜色', valueType: 'color' },
    ],
  })
  register('EXTENSION_CLOCK', {
    isInvisibleWidget: true,
    properties: [{ key: 'count', label: '', valueType: 'number' }],
    methods: [
      { key: 'greet', label: '', params: [{ key: 'who', label: '', valueType: 'string' }] },
    ],
  })
  openWork([
    widgetRecord({ id: VISIBLE, attributes: { level: 5, name: 'a', color: 'red' } }),
    widgetRecord({ id: HIDDEN }),
  ])
  addWidgetInstance(VISIBLE, new VisibleWidget(propsOf(VISIBLE)))
  addWidgetInstance(
    HIDDEN,
    new (class extends InvisibleWidget {
      count = 0
      greet = (who: string) => (who === '' ? this.widgetInterrupt('nobody') : `hello ${who}`)
    })(propsOf(HIDDEN)),
  )
  log = watchLog()
})

test.each([
  ['setWidgetPositionX', 1.5, 'getWidgetPositionX', 2],
  ['setWidgetPositionX', -1.5, 'getWidgetPositionX', -1],
  ['setWidgetPositionX', '10', 'getWidgetPositionX', 10, 'argNotNumber'],
  ['setWidgetHeight', -0.5, 'getWidgetHeight', 0],
  ['setWidgetHeight', -0.6, 'getWidgetHeight', 40, 'valueOutOfRange'],
  ['setWidgetWidth', 360, 'getWidgetWidth', 360],
  ['setWidgetWidth', 360.2, 'getWidgetWidth', 100, 'valueOutOfRange'],
  ['setWidgetOpacity', '50', 'getWidgetOpacity', 50],
  ['setWidgetOpacity', 150, 'getWidgetOpacity', 100, 'opacityValueOutOfRange'],
  ['setWidgetOpacity', 'abc', 'getWidgetOpacity', 100],
])('%s to %j makes %s %j', (setter, value, getter, result, messageId = '') => {
  runProgram(`Tovi.${setter}('${VISIBLE}', ${JSON.stringify(value)})`)
  expect(runProgram(`return Tovi.${getter}('${VISIBLE}')`)).toBe(result)
  expect(log.map(({ message }) => message)).toEqual(
    messageId ? [`%{TOVI_player/${messageId}}`] : [],
  )
})

describe('properties of described widgets', () => {
  const set = (id: string, key: string, value: unknown) => {
    runProgram(`Tovi.setProperty('${id}', '${key}', ${JSON.stringify(value)})`)
    return runProgram(`return Tovi.getProperty('${id}', '${key}')`)
  }

  test.each([
    ['level', 9.6, 10],
    // The rule looks at the rounded value.
    ['level', 10.6, 5, '太高了'],
    ['level', '7', 5, '%{TOVI_player/argNotNumber}'],
    // A visible widget's 0 reads as the empty text: stored apps compare with it.
    ['level', 0, ''],
    ['name', 12, '12'],
    ['name', '很长的名称', 'a', '名称的值超出最大长度3，当前值很长的名称'],
    ['color', 'blue', '#0000FFFF'],
    ['color', 'no colour', '#FF0000FF', '%{TOVI_player/argNotColor}'],
  ])('%s set to %j reads %j', (key, value, result, message = '') => {
    expect(set(VISIBLE, key, value)).toBe(result)
    expect(log.map((record) => record.message)).toEqual(message ? [message] : [])
  })

  test('an invisible widget keeps its values in its instance', () => {
    expect(set(HIDDEN, 'count', 0)).toBe(0)
    expect(runProgram(`return Tovi.getWidgetAttribute('${HIDDEN}', 'count')`)).toBeUndefined()
  })

  test('a method gets texts where it declares them, and its failure stays here', async () => {
    const told = vi.spyOn(console, 'error').mockImplementation(() => {})
    const call = (value: string) =>
      runProgram(`return Tovi.callMethod('${HIDDEN}', 'greet', ${value})`)
    await expect(call('{ a: 1 }')).resolves.toBe('hello {"a":1}')
    // Nothing given is the empty text, too.
    await expect(call('')).resolves.toBeUndefined()
    expect(told).toHaveBeenCalledWith(
      'callMethod error:',
      new Error('nobody'),
      'methodName',
      'greet',
    )
  })
})

const propsOf = (id: string) => ({
  __widgetId: id,
  __widgetType: id.replace('_1', ''),
  __width: 100,
  __height: 40,
})

function register(type: string, fields: Partial<WidgetTypeDescriptor>): void {
  const types = { type, title: '', properties: [], methods: [], events: [], ...fields }
  registerWidgetTypeEntry({ type, types: types as unknown as WidgetTypeDescriptor, code: '' })
}
