import { Texture } from 'pixi.js'
import { afterEach, expect, test, vi } from 'vitest'

import { allMakers } from '#stage/components/allMakers.ts'
import type { StageEventPayload } from '#stage/stageEvents.ts'
import { RotationType } from '#stage/stageTypes.ts'

import { handlePictures } from './examples/handlePictures.ts'
import { playExample } from './examples/playExample.ts'
import { transformBox } from './examples/transformBox.ts'
import { addActor, closeStages, openStage } from './openStage.ts'
import { fingersOn, mouseOn } from './pointer.ts'

type Place = [x: number, y: number]

let stopListening: (() => void)[] = []

afterEach(() => {
  for (const stop of stopListening.splice(0)) stop()
  closeStages()
  vi.restoreAllMocks()
})

/** The large face stands at (-90, 50), 90 units wide; half the diagonal of its picture is 42.4. */
async function openBox(renderer?: 'canvas' | 'webgl') {
  const { stage, find, mouse, drag } = await playExample(transformBox, renderer)
  const editor = stage.components.get_editor()!
  const video = stage.components.get_playable_manager()!.get_video()!
  const log: [name: string, id: string][] = []
  const listen = (...names: string[]) => {
    for (const name of names) {
      const note = ({ target_id }: StageEventPayload) => log.push([name, target_id])
      stage.events.add_listener(name, note)
      stopListening.push(() => stage.events.remove_listener(name, note))
    }
  }
  const place = (node: { x: number; y: number }, by = [0, 0]): Place => {
    const { x, y } = stage.app.get_app().stage.toLocal({ x: 0, y: 0 }, node as never)
    return [x + by[0]!, -y + by[1]!]
  }
  // Presses find what was drawn last.
  const frame = async () => {
    stage.app.get_app().render()
    await new Promise(requestAnimationFrame)
  }
  await expect.poll(() => editor.scale_btn.texture.width).toBe(32)
  await frame()
  return { stage, editor, find, video, mouse, drag, log, listen, place, frame }
}

const rounded = ({ x, y }: { x: number; y: number }) => [Math.round(x), Math.round(y)]

test.each(['canvas', 'webgl'] as const)(
  'the scale handle keeps picture and mirroring, on %s',
  async (it) => {
    const { editor, find, drag, place, listen, log, frame } = await openBox(it)
    const face = find('LARGE')
    face.set_flipped('vertical')
    face.set_pivot_by_stage_point(-100, 70)
    face.set_rotation(0.5)
    const centre = rounded(face.get_center_position())
    await frame()
    listen('actor:update', 'editor_scale_btn:drag_move', 'editor_scale_btn:drag_end')
    const [x, y] = place(editor.scale_btn)
    const away = Math.hypot(x - centre[0]!, y - centre[1]!)
    const at = (distance: number): Place => [
      centre[0]! + ((x - centre[0]!) * distance) / away,
      centre[1]! + ((y - centre[1]!) * distance) / away,
    ]
    await drag([x, y], at(away + 10), at(away + 21.2))
    expect(face.get_pixi_scale().x).toBeCloseTo(-2, 1)
    expect(face.get_pixi_scale().y).toBeCloseTo(2, 1)
    expect(editor.value.text).toBe('200')
    expect(rounded(face.get_center_position())).toEqual(centre)
    expect(log.slice(0, 2)).toEqual([
      ['actor:update', 'LARGE'],
      ['editor_scale_btn:drag_move', 'LARGE'],
    ])
    expect(log.at(-1)).toEqual(['editor_scale_btn:drag_end', 'LARGE'])
    await frame()
    await drag(place(editor.scale_btn), at(20), at(0))
    expect(face.get_scale()).toEqual({ x: 0.01, y: 0.01 })
  },
)

test('a face that was scaled to 0 grows again', async () => {
  const { editor, find, drag, place, frame } = await openBox()
  find('LARGE').set_scale(0)
  await frame()
  const [x, y] = place(editor.scale_btn)
  await drag([x, y], [x + 10, y - 10], [x + 30, y - 30])
  expect(find('LARGE').get_scale().x).toBeCloseTo(1, 1)
  expect(rounded(find('LARGE').get_position())).toEqual([-90, 50])
})

test('the scale handle leaves an actor alone whose picture isn’t there yet', async () => {
  const { editor, find, drag, place, frame } = await openBox()
  const face = find('LARGE')
  face.sprite.texture = Texture.EMPTY
  const scale = face.get_scale()
  await frame()
  const [x, y] = place(editor.scale_btn)
  await drag([x, y], [x + 10, y - 10], [x + 30, y - 30])
  expect(face.get_scale()).toEqual(scale)
})

test('the rotate handle turns a face about its middle; how it may turn counts at the end', async () => {
  const { editor, find, mouse, place, frame, listen, log } = await openBox()
  const face = find('LARGE')
  face.set_pivot_by_stage_point(-90, 70)
  face.set_rotation_type(RotationType.LEFT_RIGHT)
  await frame()
  listen('editor_rotate_btn:drag_end')
  await mouse.press(...place(editor.rotate_btn))
  for (const to of [
    [-40, 50],
    [-43, 4],
  ] as Place[]) {
    await mouse.drag(...to)
    await frame()
  }
  expect(Math.round((face.get_rotation() * 180) / Math.PI)).toBe(-89)
  expect(editor.value.text).toBe('-89°')
  expect(rounded(face.get_position())).toEqual([-70, 50])
  expect(rounded(face.get_center_position())).toEqual([-90, 50])
  await mouse.release(-43, 4)
  expect(face.get_pixi_rotation()).toBe(0)
  expect(log).toEqual([['editor_rotate_btn:drag_end', 'LARGE']])
})

test('a press in the box takes what is under it, and drags it', async () => {
  const { editor, find, video, drag, frame, listen, log } = await openBox()
  listen('video_scale_btn:drag_end', 'video:drag_end')
  await drag([-90, 50], [-70, 50], [-60, 50])
  expect(rounded(find('LARGE').get_position())).toEqual([-60, 50])
  await frame()
  // Within the large face's box, and over the small face alone.
  find('SMALL').set_z_index(9)
  await drag([-20, 50], [0, 20], [60, 60])
  expect([editor.get_target_id(), ...rounded(find('SMALL').get_position())]).toEqual([
    'SMALL',
    60,
    60,
  ])
  await drag([70, -60], [60, -50], [50, -50])
  expect([editor.get_target_id(), ...rounded(video.get_position())]).toEqual(['VIDEO', 50, -50])
  expect(editor.rotate_btn.visible).toBe(false)
  await frame()
  await drag([50 + 65.5, -50 - 37.5], [120, -90], [130, -100])
  expect(video.get_scale().x).toBeGreaterThan(0.9)
  expect(log).toEqual([
    ['video:drag_end', 'VIDEO'],
    ['video_scale_btn:drag_end', 'VIDEO'],
  ])
})

test.each([
  ['its target goes', (stage) => stage.actors.destroy_actor('LARGE')],
  ['a drag is broken off', (stage) => stage.events.emit_break_event('LARGE')],
] as [string, (stage: Awaited<ReturnType<typeof openBox>>['stage']) => void][])(
  'a handle lets go when %s',
  async (_, end) => {
    const { stage, editor, find, mouse, place, frame, listen, log } = await openBox()
    listen('editor_scale_btn:drag_end', 'actor:update')
    const [x, y] = place(editor.scale_btn)
    await mouse.press(x, y)
    expect(editor.get_is_dragging()).toBe(true)
    end(stage)
    editor.set_target_actor('SMALL')
    await mouse.drag(x + 30, y - 30)
    await frame()
    await mouse.release(x + 30, y - 30)
    expect([editor.get_is_dragging(), editor.value_bar.visible, log]).toEqual([false, false, []])
    expect(editor.scale_btn.visible).toBe(true)
    expect(find('SMALL').get_scale()).toEqual({ x: 1, y: 1 })
  },
)

test('in pivot mode the dot alone moves, and the picture stays', async () => {
  const { editor, find, drag, frame, listen, log } = await openBox()
  const face = find('LARGE')
  listen('editor_menu_btn:selected', 'editor_rotation_center:drag_end')
  await drag([-90 - 46.5, 50 + 46.5])
  await frame()
  expect(editor.get_is_in_pivot_mode()).toBe(true)
  await drag([-60, 30], [-50, 30], [-40, 30])
  expect(rounded(face.get_position())).toEqual([-90, 50])
  await drag([-90, 50], [-80, 60], [-70, 65])
  expect(rounded(face.get_position())).toEqual([-70, 65])
  expect(rounded(face.get_center_position())).toEqual([-90, 50])
  expect(log.map(([name]) => name)).toEqual([
    'editor_menu_btn:selected',
    'editor_rotation_center:drag_end',
  ])
})

test('the mouse is told to be over the actors beneath the box', async () => {
  const { editor, find, mouse, frame, listen, log, place } = await openBox()
  find('SMALL').set_position(-70, 50)
  listen('actor:mouseover', 'actor:mouseout')
  find('SMALL').set_z_index(9)
  await frame()
  for (const to of [
    [-130, 50],
    [-125, 50],
    [-70, 50],
    [-65, 50],
    place(editor.rotate_btn),
  ] as Place[]) {
    await mouse.hover(...to)
    await frame()
  }
  expect(log).toEqual([
    ['actor:mouseover', 'SMALL'],
    ['actor:mouseout', 'SMALL'],
  ])
  expect(editor.cursor_rotate.visible).toBe(true)
})

test('fingers scale, too, and a second one ends it', async () => {
  const { stage, editor, find, place, frame } = await openBox()
  stage.app.cancel_multi_touch = true
  const fingers = fingersOn(stage)
  const [x, y] = place(editor.scale_btn)
  await fingers.put([x, y])
  await fingers.move([x + 15, y - 15])
  await frame()
  await fingers.lift()
  expect(find('LARGE').get_scale().x).toBeCloseTo(2, 1)
  expect(editor.cursor_scale.visible).toBe(false)
  await frame()
  const next = place(editor.scale_btn)
  await fingers.put(next)
  await fingers.put(next, [100, 100])
  await fingers.move([next[0] + 30, next[1] - 30], [100, 100])
  expect(editor.get_is_dragging()).toBe(false)
  await fingers.lift()
  expect(find('LARGE').get_scale().x).toBeCloseTo(2, 1)
})

test('without its pictures the handles work all the same', async () => {
  const stage = await openStage({ makers: allMakers })
  const face = await addActor(stage, 'FACE', { size: [60, 60] })
  stage.components.init({ editor: { ...handlePictures(), url: '/missing/sheet.json' } })
  stage.components.get_editor()!.set_target_actor('FACE')
  const mouse = mouseOn(stage)
  await mouse.press(31.5 + 14, -31.5 + 14)
  await mouse.drag(0, 0)
  await mouse.release(0, 0)
  expect(face.get_scale().x).toBeLessThan(0.5)
})

test('nothing of the box outlives its stage', async () => {
  const failures = vi.spyOn(console, 'error')
  const { stage, find } = await openBox()
  const face = find('LARGE')
  stage.components.destroy({ editor: true })
  face.set_scale(3)
  stage.events.emit_break_event()
  // Its pictures come too late.
  const late = handlePictures()
  stage.components.init({ editor: late })
  const { loader } = stage.components
  stage.destroy()
  await expect.poll(() => loader.get_resources().has(late.url)).toBe(true)
  expect(failures).not.toHaveBeenCalled()
})
