// The widget types that the editor offers, by category. The player offers none.

import type { ComponentRecord } from './componentRecords.ts'

export const WidgetCategory = {
  UI: 0,
  STAGE: 1,
  MEDIA: 2,
  SENSOR: 3,
  DATE: 4,
  LOCAL_STORAGE: 5,
  CLOUD_STORAGE: 6,
  NETWORK: 7,
  EXTENSION: 8,
  DATABASE: 9,
  SOCIAL: 10,
  CLOUD_SPACE: 11,
} as const
export type WidgetCategory = (typeof WidgetCategory)[keyof typeof WidgetCategory]

const components = new Map<string, { category: WidgetCategory; record: ComponentRecord }>()

export function registerComponents(category: WidgetCategory, records: ComponentRecord[]): void {
  for (const record of records) {
    if (components.has(record.type)) console.error(`Component ${record.type} is registered`)
    else components.set(record.type, { category, record })
  }
}

export function unregisterComponent(type: string): void {
  components.delete(type)
}

/** Gives what it takes away. */
export function unregisterComponents(category: WidgetCategory): ComponentRecord[] {
  const removed = [...components.values()].filter((component) => component.category === category)
  return removed.map(({ record }) => {
    components.delete(record.type)
    return record
  })
}

export const getComponent = (type: string): ComponentRecord | undefined =>
  components.get(type)?.record

/** In the order of their registration. */
export const getAllComponents = (): ComponentRecord[] =>
  Array.from(components.values(), ({ record }) => record)
