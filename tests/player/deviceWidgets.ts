// Device widgets live in objects of their own, made before the program runs.
import { deviceWidgets } from '#player/deviceWidgets.ts'
import { addPackagedWidgets } from '#player/packagedWidgets.ts'
import { createDeviceWidgetInstances } from '#player/workWidgets.ts'
import type { WidgetRecord } from '#work/records.ts'

import { openWork, runProgram } from './openWork.ts'

addPackagedWidgets(deviceWidgets)

export function openWorkWithInstances(widgets: WidgetRecord[]): void {
  openWork(widgets)
  createDeviceWidgetInstances(Object.fromEntries(widgets.map((widget) => [widget.id, widget])))
}

/** What the program hears of these events: each with its widget's id and its values. */
export function hearWidgetEvents({ type }: WidgetRecord, ...events: string[]): unknown[][] {
  return runProgram(`
    const heard = []
    for (const event of ${JSON.stringify(events)}) {
      Tovi.onWidgetEvent('${type}', event, 'SCREEN_1', (...args) => heard.push([event, ...args]))
    }
    return heard`) as unknown[][]
}
