import { beforeEach, expect, test, vi } from 'vitest'

import { contextStack, withContextAsync } from '#player/core/contextStack.ts'
import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import { tryExecute } from '#player/core/tryExecute.ts'
import {
  emitCustomEventAndWait,
  onCustomEvent,
  onRuntimeError,
} from '#player/runtime/operations/events.ts'

import { watchLog } from '../openWork.ts'

const CONTEXT = { blockId: 'b1', blockType: 'procedures_2_callreturn', screenId: 'SCREEN_1' }
const CALL = { functionName: 'SCREEN_1_again', screenId: 'SCREEN_1' }

let log: RuntimeLogRecord[]
beforeEach(() => {
  log = watchLog()
})

test('endless recursion ends with one log record, one error event and an empty stack', async () => {
  const onError = vi.fn()
  onRuntimeError(onError)
  const again = (): Promise<unknown> => withContextAsync(() => tryExecute(again, CALL), CONTEXT)

  await expect(again()).rejects.toThrow('Maximum call stack size exceeded')
  expect(log).toMatchObject([
    { type: 'error', message: '%{TOVI_player/overflowStack}', screenId: 'SCREEN_1', blockId: 'b1' },
  ])
  expect(onError.mock.calls).toEqual([[{ type: 'STACK_EXCEEDED', ...CALL }]])
  expect(contextStack).toEqual([])
})

test('an event that waits for itself ends with one log record', async () => {
  const again = () => withContextAsync(() => emitCustomEventAndWait('again'), CONTEXT)
  onCustomEvent('again', () => tryExecute(again, CALL))

  await expect(emitCustomEventAndWait('again')).rejects.toThrow('Maximum call stack size exceeded')
  expect(log).toMatchObject([{ type: 'error', message: '%{TOVI_player/overflowStack}' }])
})

const statementOf = (length: number) => () => {
  const end = performance.now() + length
  while (performance.now() < end);
}

test.each([0, 20])('statements of %d ms leave the page its turn', async (length) => {
  let hasPageTurned = false
  setTimeout(() => (hasPageTurned = true))
  const end = Date.now() + 30_000
  while (!hasPageTurned && Date.now() < end) await withContextAsync(statementOf(length), CONTEXT)
  expect(hasPageTurned).toBe(true)
})

test('handlers that a busy page holds up run in the order of their events', async () => {
  const handled: string[] = []
  const handle = (event: string) => withContextAsync(() => void handled.push(event), CONTEXT)
  for (let count = 0; count < 48; count += 1) void withContextAsync(statementOf(10), CONTEXT)
  const first = handle('first')
  await new Promise((resolve) => setTimeout(resolve))
  await Promise.all([handle('second'), first])
  expect(handled).toEqual(['first', 'second'])
})

test('a thousand nested statements still run', async () => {
  const nested = (depth: number): Promise<number> =>
    withContextAsync(
      () => (depth === 1000 ? tryExecute(() => depth, CALL) : nested(depth + 1)),
      CONTEXT,
    )
  await expect(nested(1)).resolves.toBe(1000)
})

test.each([new Error('lost'), Object.freeze(new Error('frozen')), 'a text', null])(
  'a failure of the program itself passes three calls unchanged: %o',
  async (failure) => {
    const fail = () => {
      throw failure
    }
    const calls = () => tryExecute(() => tryExecute(() => tryExecute(fail, CALL), CALL), CALL)
    await expect(calls()).rejects.toBe(failure)
    expect(log).toEqual([])
  },
)
