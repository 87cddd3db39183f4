// Makes the objects that device widgets and extension widgets of a work live in.
import { settings } from '#base/settings.ts'
import type { WidgetInstanceClass, WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'
import type {
  ExtensionWidgetEntry,
  PackagedWork,
  ShippedExtensionWidgetEntry,
  WidgetRecord,
} from '#work/records.ts'
import {
  isExtensionType,
  isSafeExtensionType,
  registerWidgetTypeEntry,
} from '#work/widgetTypeRegistry.ts'

import { compileExtensionWidget } from './device/extension/compileExtensionWidget.ts'
import { deviceWidgetClassTable } from './deviceWidgets.ts'
import { addWidgetInstance } from './runtime/widgetProperties.ts'

type WidgetMap = PackagedWork['widgetMap']

export function createDeviceWidgetInstances(widgetMap: WidgetMap): void {
  for (const widget of Object.values(widgetMap)) {
    const Class = deviceWidgetClassTable.get(widget.type)
    if (Class) addWidgetInstance(widget.id, new Class(instancePropsOf(widget)))
  }
}

export async function loadExtensionWidgets(work: PackagedWork): Promise<void> {
  const fetched = await fetchExtensionWidgetCode(work.extensionWidgetList ?? [])
  const entries = [...fetched, ...(work.unsafeExtensionWidgetList ?? [])]
  if (entries.length) await compileAndRegisterExtensionWidgets(entries, work.widgetMap)
}

/** Code comes from the widget catalogue alone, whatever address a work names. */
export const fetchExtensionWidgetCode = (entries: ExtensionWidgetEntry[]) =>
  Promise.all(
    entries.map(async (entry) => {
      const address = new URL(entry.cdnUrl, document.baseURI).href
      if (!address.startsWith(settings.WIDGET_CATALOGUE_BASE)) {
        throw new Error(`extension widget ${entry.type} is not in the catalogue: ${address}`)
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
  widgetMap: WidgetMap,
): Promise<void> {
  const classes = new Map<string, WidgetInstanceClass>()
  await Promise.all(
    entries.map(async ({ type, code }) => {
      const { types, widget } = await compileExtensionWidget(code, isSafeExtensionType(type))
      classes.set(type, widget)
      registerWidgetTypeEntry({ type, types, code })
    }),
  )
  for (const widget of Object.values(widgetMap)) {
    if (!isExtensionType(widget.type)) continue
    const Class = classes.get(widget.type)
    if (Class) addWidgetInstance(widget.id, new Class(instancePropsOf(widget)))
    else console.error('extension widget has no code', widget.type, widget.id)
  }
}

const instancePropsOf = ({ id, type, size, attributes }: WidgetRecord): WidgetInstanceProps => ({
  ...attributes,
  __widgetId: id,
  __widgetType: type,
  __width: size.width,
  __height: size.height,
})
