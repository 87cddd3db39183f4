import { expect, test, vi } from 'vitest'

import { getMessage } from '#base/messages.ts'
import { createComponentRecord } from '#work/componentRecords.ts'
import {
  getAllComponents,
  getComponent,
  registerComponents,
  unregisterComponents,
  WidgetCategory,
} from '#work/componentRegistry.ts'
import { registerWidgetPackage } from '#work/widgetPackages.ts'
import type { WidgetPropertyDescriptor, WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'
import {
  getWidgetTypeTitle,
  registerWidgetLabels,
  translateWidgetText,
} from '#work/widgetTypeMessages.ts'
import { getWidgetProperty } from '#work/widgetTypeRegistry.ts'

const describeType = (
  type: string,
  properties: WidgetPropertyDescriptor[],
  rest: Partial<WidgetTypeDescriptor> = {},
): WidgetTypeDescriptor => ({
  type,
  icon: 'icon-dice',
  title: 'widgetName',
  properties,
  methods: [],
  events: [],
  ...rest,
})

test('a package brings its type, its texts and what the editor shows of them', () => {
  const faces: WidgetPropertyDescriptor = {
    key: 'faces',
    label: 'facesLabel',
    valueType: 'number',
    defaultValue: 6,
    unit: 'px',
    dropdown: [
      { label: 'six', value: 6 },
      { label: '20', value: 20 },
    ],
  }
  const texts = { widgetName: '骰子', facesLabel: '面数 {count}', six: '六' }
  const record = registerWidgetPackage({
    types: describeType('DICE_WIDGET', [faces], { isInvisibleWidget: false }),
    messages: { 'zh-CN': texts, 'en-US': texts },
  })

  expect(getWidgetProperty('DICE_WIDGET', 'faces')).toBe(faces)
  expect(getWidgetProperty('DICE_WIDGET', '__opacity')?.defaultValue).toBe(100)
  expect(getWidgetTypeTitle('DICE_WIDGET')).toBe('骰子')
  expect(getMessage('zh-CN', record.title)).toBe('骰子')
  expect(translateWidgetText('DICE_WIDGET', 'facesLabel', { count: 6 })).toBe('面数 6')
  expect(translateWidgetText('DICE_WIDGET', 'missing')).toBeUndefined()
  expect(record.editConfig[2]).toEqual({
    type: 'Select',
    label: 'DICE_WIDGET.facesLabel',
    key: 'faces',
    addonAfter: 'px',
    dropdown: [
      { label: '六', value: 6 },
      { label: '20', value: 20 },
    ],
  })
})

test('the texts of an extension widget stand in its descriptor, for browsers of all languages', () => {
  vi.stubGlobal('navigator', { language: 'en-US' })
  const name = { key: 'name', label: '名字', valueType: 'string' } as const
  const types = describeType('EXTENSION_DICE', [name], { title: '骰子' })
  registerWidgetLabels(types)
  const { title, editConfig } = createComponentRecord(types)
  const editor = editConfig.flat().find(({ key }) => key === 'name')
  expect([title, editor?.label ?? ''].map((key) => getMessage('en-US', key))).toEqual([
    '骰子',
    '名字',
  ])
  expect(translateWidgetText('EXTENSION_DICE', 'name')).toBe('name')
})

test('new widgets start with the default values and size of their type, each with its own copy', () => {
  const types = describeType(
    'EXTENSION_DICE',
    [
      { key: 'rolls', label: '', valueType: 'array', defaultValue: [1], readonly: true },
      { key: 'color', label: '', valueType: 'color', defaultValue: '#fff' },
      { key: '__disabled', label: '', valueType: 'boolean', defaultValue: false },
      {
        key: '__width',
        label: '',
        valueType: 'number',
        defaultValue: 50,
        validators: { greaterThan: { value: 20 } },
      },
    ],
    { isInvisibleWidget: false, contentTextField: 'color', docs: { url: 'https://help' } },
  )
  const { title, widget, editConfig } = createComponentRecord(types)
  expect(title).toBe('')
  expect(widget).toEqual({
    size: { width: 50, height: 60 },
    isGlobalWidget: true,
    attributes: { rolls: [1], color: '#fff' },
  })
  expect(widget.attributes.rolls).not.toBe(types.properties[0]?.defaultValue)
  expect(editConfig).toEqual([
    { type: 'WidgetTitle', hasDisableOrVisible: true },
    [{ type: 'VisibleSwitch' }, { type: 'DisabledSwitch' }],
    { type: 'Color', label: 'EXTENSION_DICE.color', key: 'color' },
    { type: 'WidgetOpacity' },
    {
      type: 'Size',
      label: '',
      key: 'size',
      sizeRange: [
        [20, Infinity],
        [0, Infinity],
      ],
    },
    { type: 'Coordinate', label: '', key: 'position' },
    { type: 'HelpUrl', url: 'https://help' },
  ])

  const invisible = createComponentRecord(describeType('EXTENSION_DICE', []))
  expect(invisible.isInvisibleWidget).toBe(true)
  expect(invisible.widget.size).toEqual({ width: 0, height: 0 })
  expect(invisible.editConfig).toEqual([{ type: 'WidgetTitle', hasDisableOrVisible: false }])
})

test.each([
  [5, 'InputNumber'],
  ['a', 'TextInput'],
  [true, 'InputNumber'],
])('a number or text that starts as %o is edited with %s', (defaultValue, editor) => {
  const property = { key: 'a', label: '', valueType: ['number', 'string'], defaultValue } as const
  const types = describeType('A', [{ ...property, valueType: [...property.valueType] }])
  expect(createComponentRecord(types).editConfig[1]).toMatchObject({ type: editor })
})

test('a category takes each type once and gives all of them back', () => {
  const logError = vi.spyOn(console, 'error').mockReturnValue()
  const [dice, again, card] = ['DICE', 'DICE', 'CARD'].map((type) =>
    createComponentRecord(describeType(type, [])),
  )
  registerComponents(WidgetCategory.EXTENSION, [dice!, again!, card!])
  expect(logError.mock.calls).toEqual([['Component DICE is registered']])
  expect(getComponent('DICE')).toBe(dice)
  expect(getAllComponents()).toEqual([dice, card])
  unregisterComponents(WidgetCategory.EXTENSION)
  expect(getAllComponents()).toEqual([])
})
