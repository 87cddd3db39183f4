// Properties and methods of the widgets whose type is described by a descriptor: device widgets and
// extension widgets. Each has an instance, which holds its fields and methods while the work runs.
import { isValidColor, toHex8Color } from '#base/colours.ts'
import type { RuntimeMessageId } from '#base/messages.ts'
import { hasOwn, isPlainObject, isTruthy, toText, valueToText } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import type { WidgetPropertyDescriptor } from '#work/widgetTypeDescriptor.ts'
import { getWidgetMessageKey, translateWidgetText } from '#work/widgetTypeMessages.ts'
import {
  getWidgetMethod,
  getWidgetProperty,
  getWidgetTypeEntry,
  isExtensionType,
} from '#work/widgetTypeRegistry.ts'

import { checkNumber } from './argumentChecks.ts'
import { setWidgetAttribute } from './operations/anyWidget.ts'
import { hasIconResource, hasImageResource } from './resources.ts'
import { getWidgetAttributes, getWidgetRecord } from './widgetAccess.ts'
import type { WidgetInstance } from './widgetInstances.ts'

const instances = new Map<string, WidgetInstance>()

/** The fields and methods of an instance under the names that its type's descriptor gives them. */
const membersOf = (instance: WidgetInstance) => instance as unknown as Record<string, unknown>

export function addWidgetInstance(id: string, instance: WidgetInstance): void {
  instances.set(id, instance)
}

export const getWidgetInstance = (id: string): WidgetInstance | undefined => instances.get(id)

export const getAllWidgetInstances = (): WidgetInstance[] => [...instances.values()]

/** Visible widgets answer from their record, and with the empty text for 0 and false; others from their instance. */
export function getProperty(id: string, key: string): unknown {
  const widget = getWidgetRecord(id)
  if (widget && !getWidgetTypeEntry(widget.type)?.types.isInvisibleWidget) {
    const value = getWidgetAttributes(id)?.[key]
    const isColour = getWidgetProperty(widget.type, key)?.valueType === 'color'
    return (isColour && toHex8Color(value)) || (isTruthy(value) ? value : '')
  }
  const instance = instances.get(id)
  return instance && hasOwn(instance, key) ? membersOf(instance)[key] : ''
}

export function setProperty(id: string, key: string, value: unknown): void {
  const widget = getWidgetRecord(id)
  if (!widget) return console.error('setProperty widget is null', id, key, value)
  const setter = getWidgetProperty(widget.type, key)?.blockOptions?.setter?.func
  if (typeof setter !== 'function') return setPropertyInner(id, key, value)
  try {
    setter({ setProperty: setPropertyInner, getProperty, id, key, value })
  } catch (error) {
    console.error('setProperty call setter function error', error)
  }
}

export function setProperties(id: string, values: Record<string, unknown>): void {
  for (const [key, value] of Object.entries(values)) setPropertyInner(id, key, value)
}

/** Checks the value by its type, then stores it in the instance and, for visible widgets, in the record. */
export function setPropertyInner(id: string, key: string, value: unknown): void {
  const widget = getWidgetRecord(id)
  if (!widget) return console.error('setProperty widget is null', id, key, value)
  const property = getWidgetProperty(widget.type, key)
  const checked = property ? checkProperty(id, widget.type, property, value) : { value }
  if (!checked) return

  const instance = instances.get(id)
  if (instance) membersOf(instance)[key] = checked.value
  else console.error('setProperty getWidgetInstance error', id, key, value)

  const entry = getWidgetTypeEntry(widget.type)
  if (!entry) return console.error('setProperty widgetManger.getWidget error', id, key, value)
  if (!entry.types.isInvisibleWidget) setWidgetAttribute(id, key, checked.value)
}

/** A failure of the method is told on the console and never reaches the program. */
export async function callMethod(id: string, name: string, ...args: unknown[]): Promise<unknown> {
  const instance = instances.get(id)
  if (!instance) return console.error('callMethod getWidgetInstance error', id, name)
  const widget = getWidgetRecord(id)
  if (!widget) return console.error('callMethod widget is null', id, name, args)
  const method = getWidgetMethod(widget.type, name)
  if (!method) return console.error('callMethod getWidgetMethod error', id, name, args)

  const given = [...args]
  // Authors of extension widgets may leave the list out.
  method.params?.forEach(({ valueType }, index) => {
    if (isTextType(valueType)) given[index] = valueToText(given[index])
  })
  const member = membersOf(instance)[name]
  if (typeof member !== 'function') return undefined
  try {
    return await member.apply(instance, given)
  } catch (error) {
    return console.error('callMethod error:', error, 'methodName', name)
  }
}

/** The value as it is to be stored, or nothing when it was refused. */
function checkProperty(
  id: string,
  type: string,
  property: WidgetPropertyDescriptor,
  value: unknown,
): { value: unknown } | undefined {
  const { valueType, validators } = property
  const follows = (kind: 'string' | 'number', checked: unknown) =>
    followsRules(id, type, property, kind, checked) ? { value: checked } : undefined
  const accepts = (isAccepted: boolean, messageId: RuntimeMessageId) =>
    WidgetValidator.condition(isAccepted, { messageId, widgetId: id }) ? { value } : undefined

  if (isTextType(valueType)) return follows('string', valueToText(value))
  switch (valueType) {
    case 'number':
      if (!checkNumber(id, value, '')) return undefined
      return follows('number', validators?.isInteger ? Math.round(value) : value)
    case 'color':
      return accepts(isValidColor(value), 'argNotColor')
    case 'image':
      return accepts(hasImageResource(value), 'imageNotExists')
    case 'icon':
      return accepts(hasIconResource(value), 'imageNotExists')
    default:
      return { value }
  }
}

function followsRules(
  id: string,
  type: string,
  { label, validators }: WidgetPropertyDescriptor,
  kind: 'string' | 'number',
  value: unknown,
): boolean {
  // The texts of extension widgets are their own; those of ours stand in the catalogue.
  const messageIdOf = (message: string) =>
    isExtensionType(type) ? message : getWidgetMessageKey(type, message)
  return Object.entries(validators ?? {}).every(([name, options]) =>
    WidgetValidator.validate({
      ruleKey: `${kind}.${name}`,
      ruleOptions:
        isPlainObject(options) && options.message
          ? { ...options, message: messageIdOf(toText(options.message)) }
          : options,
      inputValue: value,
      values: { label: translateWidgetText(type, label) },
      widgetId: id,
    }),
  )
}

const isTextType = (valueType: unknown) => valueType === 'string' || valueType === 'multilineString'
