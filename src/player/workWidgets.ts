// Makes the objects that device widgets and extension widgets of a work live in.
import { toCatalogueAddress } from '#base/urls.ts'
import type { WidgetInstanceClass } from '#player/runtime/widgetInstances.ts'
import type {
  ExtensionWidgetEntry,
  PackagedWork,
  ShippedExtensionWidgetEntry,
} from '#work/records.ts'
import {
  completeAttributes,
  instancePropsOf,
  isExtensionType,
  isSafeExtensionType,
  registerWidgetTypeEntry,
} from '#work/widgetTypeRegistry.ts'

import { compileExtensionWidget } from './device/extension/compileExtensionWidget.ts'
import { ToviExtension } from './device/extension/toviExtension.ts'
import { findPackagedClass } from './packagedWidgets.ts'
import { addWidgetInstance } from './runtime/widgetProperties.ts'

type WidgetMap = PackagedWork['widgetMap']

export function createDeviceWidgetInstances(widgetMap: WidgetMap): void {
  for (const widget of Object.values(widgetMap)) {
    const Class = findPackagedClass(widget.type)
    if (Class) addWidgetInstance(widget.id, new Class(instancePropsOf(widget)))
  }
}

type ExtensionClasses = Map<string, WidgetInstanceClass | undefined>

export async function loadExtensionWidgets(work: PackagedWork): Promise<ExtensionClasses> {
  const fetched = await fetchExtensionWidgetCode(work.extensionWidgetList ?? [])
  return compileAndRegisterExtensionWidgets([...fetched, ...(work.unsafeExtensionWidgetList ?? [])])
}

export function createExtensionWidgetInstances(
  widgetMap: WidgetMap,
  classes: ExtensionClasses,
): void {
  for (const widget of Object.values(widgetMap)) {
    const { id, type } = widget
    if (!isExtensionType(type)) continue
    const Class = classes.get(type)
    // The work runs without this widget.
    if (!Class) {
      console.error('extension widget has no class', type, id)
      continue
    }
    // Programs read the defaults from the record.
    widget.attributes = completeAttributes(widget)
    try {
      addWidgetInstance(id, new Class(instancePropsOf(widget)))
    } catch (cause) {
      throw failureOf(type, cause)
    }
  }
}

/** Code comes from the widget catalogue alone, whatever address a work names. */
const fetchExtensionWidgetCode = (entries: ExtensionWidgetEntry[]) =>
  Promise.all(
    entries.map(async (entry) => {
      const address = toCatalogueAddress(entry.cdnUrl)
      if (!address) {
        throw new Error(`extension widget ${entry.type} is not in the catalogue: ${entry.cdnUrl}`)
      }
      // The random part keeps caches from answering with an older version.
      const response = await fetch(`${address}?t=${Math.random()}`)
      if (!response.ok) {
        throw new Error(`extension widget ${entry.type}: ${response.status} from ${address}`)
      }
      return { ...entry, code: await response.text() }
    }),
  )

async function compileAndRegisterExtensionWidgets(
  entries: ShippedExtensionWidgetEntry[],
): Promise<ExtensionClasses> {
  const classes: ExtensionClasses = new Map()
  await Promise.all(
    entries.map(async ({ type, code }) => {
      try {
        const isSafe = isSafeExtensionType(type)
        const { types, widget } = await compileExtensionWidget(code, isSafe, ToviExtension.require)
        classes.set(type, widget)
        registerWidgetTypeEntry({ type, types, code })
      } catch (cause) {
        throw failureOf(type, cause)
      }
    }),
  )
  return classes
}

/** The work can't start without a widget that fails here: its author has to learn which one it is. */
function failureOf(type: string, cause: unknown): Error {
  const reason = cause instanceof Error ? cause.message : String(cause)
  return Object.assign(new Error(`extension widget ${type}: ${reason}`), { cause })
}
