import type { Container } from 'pixi.js'
import { afterEach, expect, test, vi } from 'vitest'

import { allMakers } from '#stage/components/allMakers.ts'

import { outlines, THEMES } from '../examples/outlines.ts'
import { playExample } from '../examples/playExample.ts'
import { addActor, closeStages, colourAt, drawPicture, openStage } from '../openStage.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

async function openWithActors() {
  const stage = await openStage({ makers: allMakers, resolution: 2 })
  const a = await addActor(stage, 'A', { size: [30, 20], position: [-50, 0] })
  const b = await addActor(stage, 'B', { size: [30, 20], position: [50, 0] })
  stage.components.init({ border_box: true, cooperation_box_container: THEMES[0] })
  const box = stage.components.get_border_box()!
  const boxes = stage.components.get_cooperation_container()!
  return { stage, a, b, box, boxes }
}

/** Where it lies, in the renderer's coordinates, without the width of its lines. */
function frameOf(node: Container, line: number) {
  const { minX, minY, maxX, maxY } = node.getLocalBounds()
  const { x, y, rotation } = node
  return { x, y, rotation, width: maxX - minX - line, height: maxY - minY - line }
}

test('the white box follows one actor, whatever happens to the others', async () => {
  const { stage, a, b, box } = await openWithActors()
  expect(box.set_target_actor('NONE')?.error.message).toBe('Cannot find actor NONE')
  box.set_target_actor('A')
  expect(frameOf(box.box, 1.5)).toEqual({ x: -50, y: 0, rotation: 0, width: 30, height: 20 })
  box.set_target_actor('B')
  a.set_position(0, 0)
  a.destroy()
  b.set_pixi_rotation(1)
  b.set_scale(2)
  b.set_position(40, 10)
  expect(frameOf(box.box, 1.5)).toEqual({ x: 40, y: -10, rotation: 1, width: 60, height: 40 })
  b.set_pixi_rotation(0)
  b.set_pivot_by_stage_point(10, 10)
  stage.render()
  const [outline, actor] = [box.box.getBounds(), b.sprite.getBounds()]
  expect([outline.left, outline.top]).toEqual([actor.left - 0.75, actor.top - 0.75])
  b.set_visible(false)
  expect(box.box.visible).toBe(false)
  b.set_visible(true)
  b.destroy()
  expect([box.get_target_actor(), box.box.visible]).toEqual([undefined, false])
})

test('each actor has one coloured box, until it goes', async () => {
  const { a, boxes } = await openWithActors()
  const box = boxes.load_actor_box('A')!
  expect(boxes.load_actor_box('A')).toBe(box)
  expect([boxes.load_actor_box('NONE'), boxes.load_video_box(a)]).toEqual([undefined, undefined])
  expect(frameOf(box.container, 2)).toMatchObject({ width: 54, height: 54 + 4 })
  boxes.hide_all_boxes()
  a.set_visible(true)
  expect(box.container.visible).toBe(false)
  boxes.load_actor_box('B')
  a.destroy()
  expect([...boxes.cache.keys()]).toEqual(['B'])
  boxes.destroy_all_boxes()
  expect([boxes.cache.size, boxes.container.children]).toEqual([0, []])
})

test('of two themes in a row the last one stays, also when its picture comes first', async () => {
  const { stage, boxes } = await openWithActors()
  const late = new Image()
  const fast = drawPicture(43, 5, [['lime']])
  await stage.textures.load_texture(fast, fast)
  boxes.load_actor_box('A')
  const source = drawPicture(43, 5, [['blue']])
  boxes.set_theme({ color: 'blue', icon_url: source })
  boxes.set_theme({ color: 'red', icon_url: fast })
  late.src = source
  await late.decode()
  await new Promise((resolve) => setTimeout(resolve, 50))
  stage.render()
  expect([colourAt(stage, -70, 29), colourAt(stage, -77, 0)]).toEqual(['#00ff00ff', '#ff0000ff'])
})

test('a box is no obstacle: what lies in it is dragged, and it goes along', async () => {
  const { stage, find, drag } = await playExample(outlines, 'canvas')
  await drag([80, 50], [70, 30], [60, 20])
  await drag([0, -50], [10, -40], [20, -30])
  const boxes = stage.components.get_cooperation_container()!
  const places = ['SMALL', 'VIDEO'].map((id) => {
    const { x, y } = boxes.get_box(id)!.container
    return [Math.round(x), Math.round(y)]
  })
  const { x, y } = find('SMALL').get_position()
  expect([x, y, places]).toEqual([
    60,
    20,
    [
      [60, -20],
      [20, 30],
    ],
  ])
})
