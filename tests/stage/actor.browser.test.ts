import { afterEach, expect, test, vi } from 'vitest'

import type { Actor, ActorChange } from '#stage/actor/actor.ts'
import { RotationType } from '#stage/stageTypes.ts'

import { addActor, closeStages, colourAt, openStage } from './openStage.ts'

afterEach(closeStages)

const RIGHT = 0
const UP = Math.PI / 2
const LEFT = Math.PI
const DOWN = -Math.PI / 2

/** Signed, as the renderer has it: a negative side is mirrored. */
const shownScale = ({ sprite }: Actor) => [sprite.scale.x, sprite.scale.y]

test('a negative factor counts as 0, and mirrored sides stay mirrored', async () => {
  const actor = await addActor(await openStage(), 'A')
  actor.set_scale(-1, 2)
  expect(shownScale(actor)).toEqual([0, 2])
  actor.set_scale(2)
  actor.set_flipped('vertical')
  actor.set_flipped('sideways')
  actor.set_scale(3)
  expect(shownScale(actor)).toEqual([-3, 3])
  expect(actor.get_scale()).toEqual({ x: 3, y: 3 })
  actor.set_flipped('vertical')
  expect(shownScale(actor)).toEqual([3, 3])
})

test.each([
  ['ALL', UP, -UP, 1],
  ['LEFT_RIGHT', RIGHT, 0, 1],
  ['LEFT_RIGHT', UP, 0, -1],
  ['LEFT_RIGHT', LEFT, 0, -1],
  ['LEFT_RIGHT', DOWN, 0, 1],
  ['NONE', LEFT, 0, 1],
] as const)('with the rotation type %s a direction of %f shows as %f, side %d', async (...row) => {
  const [type, direction, shownRotation, side] = row
  const actor = await addActor(await openStage(), 'A')
  actor.set_rotation_type(RotationType[type])
  actor.set_rotation(direction)
  expect(actor.get_pixi_rotation()).toBe(shownRotation)
  expect(shownScale(actor)).toEqual([side, 1])
  actor.move_forward(10)
  const { x, y } = actor.get_position()
  expect(x).toBeCloseTo(10 * Math.cos(direction))
  expect(y).toBeCloseTo(10 * Math.sin(direction))
  actor.set_rotation_type(RotationType.ALL)
  expect(shownScale(actor)).toEqual([1, 1])
})

test('positions never read -0, and each move tells its listeners once', async () => {
  const actor = await addActor(await openStage(), 'A')
  const changes: ActorChange[] = []
  actor.add_listener('change', (change: ActorChange) => changes.push(change))
  actor.set_position(10, 0)
  expect(Object.is(actor.get_position().y, 0)).toBe(true)
  expect(Object.is(actor.sprite.y, 0)).toBe(true)
  expect(changes).toHaveLength(1)
})

test('a new pivot moves the origin and leaves the picture', async () => {
  const stage = await openStage()
  const actor = await addActor(stage, 'A', { picture: [['red', 'lime']], size: [40, 20] })
  actor.set_position(10, 5)
  actor.set_scale(2, 1.5)
  actor.set_rotation(0.5)
  const centre = actor.get_center_position()
  for (const move of [() => actor.set_pivot_by_stage_point(-20, 30), () => actor.reset_pivot()]) {
    move()
    expect(actor.get_center_position().x).toBeCloseTo(centre.x)
    expect(actor.get_center_position().y).toBeCloseTo(centre.y)
    expect(colourAt(stage, 0, 0)).toBe('#ff0000ff')
    expect(colourAt(stage, 20, 10)).toBe('#00ff00ff')
  }
  expect(actor.get_position().x).toBeCloseTo(centre.x)
})

test('an actor that was shrunk to nothing comes back', async () => {
  const actor = await addActor(await openStage(), 'A')
  actor.set_scale(0)
  actor.set_pivot_by_stage_point(5, 5)
  actor.set_scale(1)
  expect(actor.get_center_position()).toEqual({ x: 5, y: 5 })
})

test('a clone looks like its model and then goes its own way', async () => {
  const stage = await openStage()
  const actor = await addActor(stage, 'A', { picture: [['red', 'lime']], size: [40, 20] })
  actor.set_rotation_type(RotationType.LEFT_RIGHT)
  actor.set_rotation(LEFT)
  actor.set_pivot_by_stage_point(20, 0)
  const clone = actor.clone()
  expect(clone.id).toMatch(/^cloned_/)
  expect(clone.get_z_index()).toBe(1)
  expect(clone.get_position()).toEqual({ x: 20, y: 0 })
  expect(colourAt(stage, 10, 0)).toBe('#ff0000ff')
  clone.set_pivot_by_stage_point(0, 0)
  clone.set_rotation(RIGHT)
  expect(colourAt(stage, 10, 0)).toBe('#00ff00ff')
  expect(actor.get_position()).toEqual({ x: 20, y: 0 })
  expect(actor.get_current_style()?.pivot).not.toEqual(clone.get_current_style()?.pivot)
})

test('an actor moves between the others, and never beyond their ends', async () => {
  const stage = await openStage()
  for (const id of ['A', 'B', 'C']) await addActor(stage, id)
  const ids = () => stage.actors.get_actor_ids().join('')
  const actor = stage.data.get_internal_actor('A')!
  actor.set_z_index(1)
  expect(ids()).toBe('BAC')
  actor.set_z_index(999999)
  expect(ids()).toBe('BCA')
  actor.set_z_index(NaN)
  actor.set_z_index(-3)
  expect(ids()).toBe('ABC')
})

test('an actor keeps its picture when the next one is missing', async () => {
  const stage = await openStage()
  const actor = await addActor(stage, 'A')
  actor.add_style({ style_id: 'LOST', texture_id: 'LOST', pivot: { x: 0, y: 0 } })
  expect(actor.set_current_style('NONE')?.error.message).toBe(
    'Cannot find style NONE, You should add style first',
  )
  expect(actor.set_current_style('LOST')?.error.message).toBe('Cannot find texture LOST')
  expect(colourAt(stage, 0, 0)).toBe('#ff0000ff')
  actor.remove_style('STYLE')
  expect(colourAt(stage, 0, 0)).toBe('#000000ff')
  expect(actor.hit_test(0, 0)).toBe(false)
})

test('an actor tells of its end before it goes', async () => {
  const stage = await openStage()
  const actor = await addActor(stage, 'A')
  const seen = vi.fn<() => void>(() => expect(actor.get_z_index()).toBe(0))
  actor.add_listener('destroy', seen)
  stage.actors.destroy_actor('A')
  expect(seen).toHaveBeenCalledTimes(1)
  const { value } = stage.actors.get_actor('A')
  expect(value).toMatchObject({ error: { message: 'Cannot find actor A' } })
})
