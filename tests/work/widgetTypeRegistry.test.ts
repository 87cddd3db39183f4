import { beforeEach, expect, test } from 'vitest'

import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import {
  addVisibleReservedProperties,
  type WidgetPropertyDescriptor,
  type WidgetTypeDescriptor,
} from '#work/widgetTypeDescriptor.ts'
import {
  clearExtensionWidgetEntries,
  getExtensionWidgetList,
  getUnsafeExtensionWidgetList,
  getWidgetProperty,
  getWidgetPropertyMax,
  getWidgetPropertyMin,
  getWidgetTypeEntry,
  hasWidgetTypeEntry,
  registerCdnWidgetEntry,
  registerWidgetTypeEntry,
  stripExtensionPrefix,
  toExtensionType,
} from '#work/widgetTypeRegistry.ts'

const describeType = (type: string, rest: Partial<WidgetTypeDescriptor> = {}) => ({
  type,
  icon: '',
  title: '',
  properties: [],
  methods: [],
  events: [],
  ...rest,
})

beforeEach(clearExtensionWidgetEntries)

test.each([
  ['Dice', true, 'EXTENSION_DICE'],
  ['Dice', false, 'UNSAFE_EXTENSION_DICE'],
  ['EXTENSION_Dice', false, 'EXTENSION_DICE'],
  ['UNSAFE_EXTENSION_Dice', true, 'UNSAFE_EXTENSION_DICE'],
])('the extension type of %s, safe: %s, is %s', (name, isSafe, type) => {
  expect(toExtensionType(name, isSafe)).toBe(type)
})

test.each([
  ['EXTENSION_DICE', true, 'DICE'],
  ['UNSAFE_EXTENSION_DICE', false, 'DICE'],
  ['UNSAFE_EXTENSION_DICE', true, 'UNSAFE_DICE'],
  ['MY_EXTENSION_WIDGET', true, 'MY_EXTENSION_WIDGET'],
])('%s without its prefix, safe: %s, is %s', (type, isSafe, rest) => {
  expect(stripExtensionPrefix(type, isSafe)).toBe(rest)
})

test('a visible type gets the properties that it does not declare itself', () => {
  const opacity: WidgetPropertyDescriptor = { key: '__opacity', label: 'o', valueType: 'number' }
  const keysOf = (isInvisibleWidget?: boolean) => {
    const types = describeType('A', { isInvisibleWidget, properties: [opacity] })
    addVisibleReservedProperties(types)
    expect(types.properties[0]).toBe(opacity)
    return types.properties.map(({ key }) => key)
  }
  expect(keysOf(false)).toEqual(['__opacity', '__position', '__visible'])
  expect(keysOf(undefined)).toEqual(['__opacity', '__position', '__visible'])
  expect(keysOf(true)).toEqual(['__opacity'])
})

test('the catalogue entry of a type goes before its source, and both are saved apart', () => {
  const types = describeType('EXTENSION_DICE')
  registerWidgetTypeEntry({ type: 'DIALOG_WIDGET', types: describeType('DIALOG_WIDGET'), code: '' })
  registerWidgetTypeEntry({ type: 'EXTENSION_DICE', types, code: 'source' })
  const fromCatalogue = { id: 7, type: 'EXTENSION_DICE', types, cdnUrl: 'https://a/dice.js' }
  registerCdnWidgetEntry(fromCatalogue)
  registerCdnWidgetEntry({ ...fromCatalogue, type: 'EXTENSION_UNUSED' })

  editorWidgetMap.set('EXTENSION_DICE_1', { type: 'EXTENSION_DICE' } as WidgetRecord)
  expect(getWidgetTypeEntry('EXTENSION_DICE')).toBe(fromCatalogue)
  expect(getUnsafeExtensionWidgetList()).toEqual([{ type: 'EXTENSION_DICE', code: 'source' }])
  expect(getExtensionWidgetList()).toEqual([
    { id: 7, type: 'EXTENSION_DICE', cdnUrl: 'https://a/dice.js' },
  ])

  clearExtensionWidgetEntries()
  expect(getWidgetTypeEntry('EXTENSION_DICE')).toBeUndefined()
  expect(hasWidgetTypeEntry('DIALOG_WIDGET')).toBe(true)
})

test('bounds are those of number properties, written as a number or with a message', () => {
  const properties: WidgetPropertyDescriptor[] = [
    {
      key: '__width',
      label: '',
      valueType: 'number',
      validators: { greaterThan: { value: 0, message: 'tooSmall' }, lessThan: 360 },
    },
    { key: 'name', label: '', valueType: 'string', validators: { lessThan: 5, maxLength: 5 } },
  ]
  const type = 'EXTENSION_DICE'
  registerWidgetTypeEntry({ type, types: describeType(type, { properties }), code: '' })
  const boundsOf = (key: string) => [
    getWidgetPropertyMin(type, key),
    getWidgetPropertyMax(type, key),
  ]
  expect(boundsOf('__width')).toEqual([0, 360])
  expect(boundsOf('name')).toEqual([undefined, undefined])
  expect(boundsOf('missing')).toEqual([undefined, undefined])
  expect(getWidgetProperty('constructor', 'name')).toBeUndefined()
})
