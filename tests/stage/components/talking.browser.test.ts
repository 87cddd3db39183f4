import { afterEach, expect, test, vi } from 'vitest'

import { allMakers } from '#stage/components/allMakers.ts'

import { iconSheet } from '../examples/iconSheet.ts'
import { playExample } from '../examples/playExample.ts'
import { talk } from '../examples/talk.ts'
import { closeStages, openStage, runFrames } from '../openStage.ts'
import { fingersOn, mouseOn } from '../pointer.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

async function openDialogs() {
  const stage = await openStage({ width: 360, height: 640, makers: allMakers, resolution: 2 })
  stage.components.init({
    stage_dialog: { url: iconSheet(), next_icon: 'next.png' },
    selection_dialog: true,
  })
  const dialog = stage.components.get_stage_dialog()!
  const selection = stage.components.get_selection_dialog()!
  const mouse = mouseOn(stage)
  const tap = async (x: number, y: number) => {
    stage.render()
    await mouse.press(x, y)
    await mouse.release(x, y)
  }
  const say = (text: string, callback?: () => void, isLast = false) =>
    dialog.show_stage_dialog('STAGE', 'Wind', text, isLast, callback)
  return { stage, dialog, selection, mouse, tap, say }
}

test('a text of ten letters is written in 400 ms, and a tap shows the next one', async () => {
  const { stage, dialog, tap, say } = await openDialogs()
  const next = vi.fn<() => void>()
  say('0123456789', next)
  say('second', next, true)
  runFrames(stage, 1)
  expect(dialog.content.text).toBe('0')
  runFrames(stage, 23)
  expect(dialog.content.text).toBe('012345678')
  runFrames(stage, 2)
  expect(dialog.content.text).toBe('0123456789')
  runFrames(stage, 1)
  await tap(0, -200)
  expect([dialog.content.text, next.mock.calls.length]).toEqual(['', 1])
  runFrames(stage, 1)
  await tap(0, -200)
  expect([dialog.content.text, next.mock.calls.length]).toEqual(['second', 1])
  await tap(0, -200)
  expect([dialog.content.text, next.mock.calls.length]).toEqual(['', 1])
})

test('hidden while it writes, it begins anew at its own speed', async () => {
  const { stage, dialog, say } = await openDialogs()
  expect(dialog.show_stage_dialog('NONE', '', '', false)?.error.message).toBe(
    'Cannot find target NONE',
  )
  say('0123456789')
  runFrames(stage, 5)
  dialog.hide()
  say('abcdefghij')
  runFrames(stage, 13)
  expect([dialog.container.visible, dialog.content.text]).toEqual([true, 'abcde'])
})

test('the options rise in 16 frames, and the chosen one is told once', async () => {
  const { stage, selection, tap } = await openDialogs()
  const chosen = vi.fn<(index: number) => void>()
  selection.show(['A', 'B', 'C'], '', chosen)
  const steps = Array.from({ length: 17 }, () => {
    const before = selection.container.y
    runFrames(stage, 1)
    return before - selection.container.y
  })
  expect(steps).toEqual([46, 34, 26, 19, 14, 11, 8, 6, 5, 3, 3, 2, 1, 1, 1, 1, 0])
  await tap(0, -310 + 57 * 1.5)
  expect([chosen.mock.calls, selection.container.y]).toEqual([[[1]], 320])
  // Chosen while they still rise, they don't come back.
  selection.show(['A', 'B', 'C', 'D', 'E'], 'Which?', chosen)
  runFrames(stage, 3)
  await tap(0, -300)
  runFrames(stage, 20)
  expect([chosen.mock.calls.length, selection.container.y]).toEqual([2, 320])
})

test('a wide stage has two columns, and what lies below hears nothing', async () => {
  const { stage, selection } = await openDialogs()
  stage.resize(600, 300)
  const heard = vi.fn<() => void>()
  const chosen = vi.fn<(index: number) => void>()
  stage.events.add_listener('stage:mousedown', heard)
  stage.events.add_listener('stage:touchstart', heard)
  selection.show(['A', 'B', 'C', 'D'], '', chosen)
  runFrames(stage, 20)
  stage.render()
  const finger = fingersOn(stage)
  await finger.put([150, -130])
  await finger.lift()
  expect([chosen.mock.calls, heard.mock.calls]).toEqual([[[3]], []])
  stage.events.remove_listener('stage:mousedown', heard)
  stage.events.remove_listener('stage:touchstart', heard)
})

test('long options and questions stay in their panels, also after the stage has shrunk', async () => {
  const { stage, selection } = await openDialogs()
  stage.resize(300, 540)
  selection.show(
    ['很久很久以前，在一片大森林里住着一只小小的狐狸。'.repeat(2), 'B'],
    'Where to? '.repeat(20),
  )
  const panel = selection.selection_container.getBounds()
  const header = selection.selection_header.getBounds()
  expect([panel.width, header.width]).toEqual([282, 280])
  expect(panel.height).toBeCloseTo(2 * 0.0888 * 540 + 2)
  expect(header.height).toBeCloseTo(0.0888 * 540)
})

test.each(['webgl', 'canvas'] as const)(
  'two faces talk until the user has chosen on %s',
  async (kind) => {
    const { stage, drag } = await playExample(talk, kind)
    const dialog = stage.components.get_stage_dialog()!
    const selection = stage.components.get_selection_dialog()!
    const names: string[] = []
    while (!selection.container.visible) {
      if (names[names.length - 1] !== dialog.target_name.text) names.push(dialog.target_name.text)
      await drag([0, -150])
    }
    await expect.poll(() => selection.distance).toBeLessThanOrEqual(0)
    await drag([0, -165])
    expect(names).toEqual(['Red', 'Blue', 'The wind'])
    expect([dialog.target_name.text, selection.container.visible]).toEqual(['Red', false])
  },
)
