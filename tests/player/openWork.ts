// Puts a small work into the store and runs program text against it, as the player does.
import { vi } from 'vitest'

import { runtimeLog, type RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { initStore } from '#player/core/store.ts'
import * as Tovi from '#player/operations.ts'
import { loadExactNumbers } from '#player/runtime/exactMath.ts'
import { loadFormulas } from '#player/runtime/formulas.ts'
import { AsyncScheduler, generateAsyncScheduler } from '#player/runtime/scheduler.ts'
import type { PackagedWork, ScreenRecord, WidgetRecord } from '#work/records.ts'

// The player does so for programs that calculate.
await Promise.all([loadExactNumbers(), loadFormulas()])

export const widgetRecord = (fields: Partial<WidgetRecord> & { id: string }): WidgetRecord => ({
  type: fields.id.replace(/_[^_]*$/, ''),
  position: { x: 10, y: 10 },
  size: { width: 100, height: 40 },
  visible: true,
  attributes: {},
  ...fields,
})

export const screenRecord = (fields: Partial<ScreenRecord> & { id: string }): ScreenRecord => ({
  title: fields.id,
  type: 'SCREEN',
  position: { x: 0, y: 0 },
  size: { width: 360, height: 640 },
  widgetIds: [],
  invisibleWidgetIds: [],
  backgroundColor: '#ffffffff',
  backgroundImage: '',
  backgroundImageResizeMode: 'cover',
  ...fields,
})

/** A work of one screen that holds all the widgets, unless told otherwise. */
export function packagedWork(
  widgets: WidgetRecord[],
  { blockCode = '', ...fields }: Partial<PackagedWork> = {},
): PackagedWork {
  const widgetIds = widgets.filter(({ parentId }) => !parentId).map(({ id }) => id)
  const screenList = fields.screenList ?? [screenRecord({ id: 'SCREEN_1', widgetIds })]
  return {
    id: '1',
    version: 3,
    blockCode,
    screenList,
    initialScreenId: screenList[0]?.id,
    widgetMap: Object.fromEntries(widgets.map((widget) => [widget.id, widget])),
    apiToken: 'token',
    ...fields,
  }
}

export const openWork = (widgets: WidgetRecord[], fields?: Partial<PackagedWork>) =>
  initStore(packagedWork(widgets, fields))

/** Gives what the program returns; without a return statement, nothing. */
export function runProgram(text: string, ToviExtension: object = {}): unknown {
  // oxlint-disable-next-line typescript/no-implied-eval -- running program text is the point
  const program = new Function(
    'Tovi',
    'ToviExtension',
    'asyncScheduler',
    'AsyncScheduler',
    `'use strict';\n${text}`,
  )
  return program(Tovi, ToviExtension, generateAsyncScheduler(), AsyncScheduler)
}

/** What an operation gives. The call stands as in a program, without "Tovi.". */
export const answerOf = (call: string): unknown => runProgram(`return Tovi.${call}`)

/**
 * Runs a program that waits for cloud and network, and gives its list `heard`: `hear('done')` makes a
 * function that adds this name and its arguments, and `both` are two of them, "done" and "failed".
 */
export const runAndHear = (text: string) =>
  runProgram(`
    const heard = []
    const hear = (name) => async (...values) => void heard.push([name, ...values])
    const both = [hear('done'), hear('failed')]
    return (async () => { ${text}; return heard })()`) as Promise<unknown[]>

/** Collects the runtime log from now on. */
export function watchLog(): RuntimeLogRecord[] {
  const records: RuntimeLogRecord[] = []
  vi.spyOn(runtimeLog, 'push').mockImplementation((record) => void records.push(record))
  return records
}
