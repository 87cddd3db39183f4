// The widget types that are loaded: our packages, and the work's extension widgets.

import { deepCopy } from '#base/deepValues.ts'

import { hasWidgetOfType } from './editorWidgetMap.ts'
import type {
  ExtensionWidgetEntry,
  ShippedExtensionWidgetEntry,
  WidgetAttributes,
  WidgetRecord,
} from './records.ts'
import {
  getValidatorMax,
  getValidatorMin,
  type PropertyValidators,
  type WidgetTypeDescriptor,
} from './widgetTypeDescriptor.ts'

interface WidgetTypeEntry {
  type: string
  types: WidgetTypeDescriptor
}

/** With its source; our own packages have none. */
interface CodeWidgetEntry extends WidgetTypeEntry {
  code: string
}

/** Loaded from the widget catalogue by the editor. */
interface CdnWidgetEntry extends WidgetTypeEntry {
  id: number
  cdnUrl: string
}

const codeEntries = new Map<string, CodeWidgetEntry>()
const cdnEntries = new Map<string, CdnWidgetEntry>()

export function registerWidgetTypeEntry(entry: CodeWidgetEntry): void {
  codeEntries.set(entry.type, entry)
}

export function registerCdnWidgetEntry(entry: CdnWidgetEntry): void {
  cdnEntries.set(entry.type, entry)
}

export const getWidgetTypeEntry = (type: string): CdnWidgetEntry | CodeWidgetEntry | undefined =>
  cdnEntries.get(type) ?? codeEntries.get(type)

/** Whether the type's source is known; types from the catalogue don't count. */
export const hasWidgetTypeEntry = (type: string): boolean => codeEntries.has(type)

/** What the editor saves of the extension widgets whose source travels in the work. */
export const getUnsafeExtensionWidgetList = (): ShippedExtensionWidgetEntry[] =>
  [...codeEntries.values()]
    .filter(({ type }) => isExtensionType(type))
    .map(({ type, code }) => ({ type, code }))

/** What the editor saves of the catalogue's widgets: only those that the work uses. */
export const getExtensionWidgetList = (): ExtensionWidgetEntry[] =>
  [...cdnEntries.values()]
    .filter(({ type }) => hasWidgetOfType(type))
    .map(({ id, type, cdnUrl }) => ({ id, type, cdnUrl }))

/** Our own packages stay. Gives what it takes away. */
export function clearExtensionWidgetEntries(): (CodeWidgetEntry | CdnWidgetEntry)[] {
  const removed = [...codeEntries.values()].filter(({ type }) => isExtensionType(type))
  for (const { type } of removed) codeEntries.delete(type)
  const all = [...removed, ...cdnEntries.values()]
  cdnEntries.clear()
  return all
}

export const getWidgetProperty = (type: string, key: string) =>
  getWidgetTypeEntry(type)?.types.properties.find((property) => property.key === key)

/** Adds the defaults of properties that an extension widget's type has gained since the widget was made. */
export function completeAttributes({ type, attributes }: WidgetRecord): WidgetAttributes {
  const properties = isExtensionType(type) ? getWidgetTypeEntry(type)?.types.properties : undefined
  const missing = properties?.filter(
    ({ key }) => !key.startsWith('__') && attributes[key] === undefined,
  )
  if (!missing?.length) return attributes
  const defaults = missing.map(({ key, defaultValue }) => [key, deepCopy(defaultValue)])
  return { ...attributes, ...Object.fromEntries(defaults) }
}

/** What a widget's class gets to make the widget. */
export const instancePropsOf = (widget: WidgetRecord) => ({
  ...completeAttributes(widget),
  __widgetId: widget.id,
  __widgetType: widget.type,
  __width: widget.size.width,
  __height: widget.size.height,
})

export const getWidgetMethod = (type: string, key: string) =>
  getWidgetTypeEntry(type)?.types.methods.find((method) => method.key === key)

export const getWidgetEvent = (type: string, key: string) =>
  getWidgetTypeEntry(type)?.types.events.find((event) => event.key === key)

export const getWidgetPropertyMin = (type: string, key: string): number | undefined =>
  getValidatorMin(numberValidators(type, key))

export const getWidgetPropertyMax = (type: string, key: string): number | undefined =>
  getValidatorMax(numberValidators(type, key))

function numberValidators(type: string, key: string): PropertyValidators | undefined {
  const property = getWidgetProperty(type, key)
  return property?.valueType === 'number' ? property.validators : undefined
}

const SAFE_PREFIX = 'EXTENSION_'
const UNSAFE_PREFIX = 'UNSAFE_EXTENSION_'
const prefixOf = (isSafe: boolean) => (isSafe ? SAFE_PREFIX : UNSAFE_PREFIX)

/** From the widget catalogue; the source of all other extension widgets travels in the work. */
export const isSafeExtensionType = (type: string): boolean => type.startsWith(SAFE_PREFIX)

export const isExtensionType = (type: string): boolean =>
  type.startsWith(UNSAFE_PREFIX) || type.startsWith(SAFE_PREFIX)

/** A type that has one of the prefixes keeps it, whether it is safe or not. */
export const toExtensionType = (type: string, isSafe: boolean): string =>
  (isExtensionType(type) ? type : prefixOf(isSafe) + type).toUpperCase()

/** Removes the prefix wherever it stands first: a safe one is found inside an unsafe one, too. */
export const stripExtensionPrefix = (type: string, isSafe: boolean): string =>
  isExtensionType(type) ? type.replace(prefixOf(isSafe), '') : type
