import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { setStage } from '#player/widgets/stages/stages.ts'
import type { RumpleStage } from '#stage/components/rumpleStage.ts'

import { openWork, runProgram, watchLog } from '../openWork.ts'

const ID = 'ACTOR_WIDGET_1'

/** What the actor's bubble shows. */
let bubble: string | undefined

beforeEach(() => {
  vi.useFakeTimers()
  bubble = undefined
  openWork([])
  const dialogs = {
    load_actor_dialog: (_: string, text: unknown, kind: string) =>
      void (bubble = `${kind}: ${String(text)}`),
    destroy_actor_dialog: () => void (bubble = undefined),
  }
  const components = { get_actor_dialog_manager: () => dialogs }
  setStage(ID, { components } as unknown as RumpleStage)
})

afterEach(() => vi.useRealTimers())

test('a bubble goes when its time is over, whatever it says by then', () => {
  runProgram(`Tovi.showActorTalkDialog('${ID}', 'hello', 2)`)
  expect(bubble).toBe('saying: hello')
  vi.advanceTimersByTime(1000)
  runProgram(`Tovi.showActorThinkDialog('${ID}', 'hm')`)
  expect(bubble).toBe('thinking: hm')
  return vi.advanceTimersByTimeAsync(1000).then(() => expect(bubble).toBe(undefined))
})

test('long texts are cut, an empty one takes the bubble away, and a wrong time changes nothing', () => {
  const log = watchLog()
  runProgram(`Tovi.showActorTalkDialog('${ID}', '${'x'.repeat(91)}')`)
  expect(bubble).toBe(`saying: ${'x'.repeat(90)}...`)
  runProgram(`Tovi.showActorTalkDialog('${ID}', 'y', '2')`)
  expect(bubble).toContain('x')
  expect(log).toMatchObject([{ type: 'error', values: { name: '时间' } }])
  runProgram(`Tovi.showActorTalkDialog('${ID}', '', '2')`)
  expect([bubble, log.length]).toEqual([undefined, 1])
})
