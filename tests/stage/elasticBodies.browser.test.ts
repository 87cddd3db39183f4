import { b2StackQueue } from '@box2d/particles/dist/particle/b2_stack_queue.js'
import { afterEach, expect, test, vi } from 'vitest'

import type { Actor } from '#stage/actor/actor.ts'
import { allMakers } from '#stage/components/allMakers.ts'
import type { ActorPhysics } from '#stage/physics/actorPhysics.ts'
import { StageEdge } from '#stage/stageTypes.ts'

import { makeDice, seeds } from '../dice.ts'
import { jelly } from './examples/jelly.ts'
import { playExample } from './examples/playExample.ts'
import {
  type ActorSetting,
  addActor,
  closeStages,
  colourAt,
  openStage,
  runFrames,
} from './openStage.ts'
import { valueOf } from './valueOf.ts'

afterEach(closeStages)

const { BOTTOM } = StageEdge

/** 300 by 300 units with four walls. */
async function openWorld({ webgl = false } = {}) {
  const stage = await openStage({ width: 300, height: 300, webgl, makers: allMakers })
  stage.set_background_color(0xffffff)
  await stage.physics!.init()
  const world = stage.physics!.create_world('STAGE')!
  world.create_edges(Object.values(StageEdge))
  const add = async (id: string, setting?: ActorSetting, elastic = true) => {
    const actor = await addActor(stage, id, { size: [100, 100], ...setting })
    const body = world.create_body({ actor_id: id, collidable: true, forceable: true, elastic })!
    return { actor, body }
  }
  return { stage, world, add, frames: (count: number) => runFrames(stage, count) }
}

// The page remembers its graphics device, so this test comes first.
test('without WebGL an actor keeps the body that it has', async () => {
  const { world, add } = await openWorld()
  const { body } = await add('A', {}, false)
  const getContext = vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(null)
  const message = '[Elastic Body]: WebGL not supported'
  expect(() => world.create_body({ actor_id: 'A', elastic: true })).toThrow(message)
  expect(() => body.set_elastic(true)).toThrow(message)
  getContext.mockRestore()
  expect([world.get_body('A'), body.physics_body.is_enabled()]).toEqual([body, true])
})

test.each([40, 100])(
  'a soft actor of %d units stands on the ground, and touches it all the time',
  async (size) => {
    const { world, add, frames } = await openWorld()
    const { actor } = await add('A', { size: [size, size], position: [0, -60] })
    frames(200)
    for (let frame = 0; frame < 200; frame++) {
      frames(1)
      expect(world.check_collision_with_edge('A', BOTTOM)).toBe(true)
    }
    expect(Math.abs(actor.get_position().y - size / 2 + 150)).toBeLessThan(5)
    expect(Math.abs(actor.get_rotation())).toBeLessThan(0.1)
  },
)

test('an actor goes on as it was when it turns soft, and hard again', async () => {
  const { world, add, frames } = await openWorld()
  const { actor, body } = await add('A', {}, false)
  world.set_gravity(0, 0)
  actor.set_rotation(0.5)
  body.set_linear_velocity(4, 2)
  for (const elastic of [true, false]) {
    body.set_elastic(elastic)
    frames(30)
    expect(body.get_linear_velocity()).toEqual({ x: expect.closeTo(4), y: expect.closeTo(2) })
    expect(actor.get_rotation()).toBeCloseTo(0.5)
  }
  const { x, y } = actor.get_position()
  expect([x, y]).toEqual([expect.closeTo(40), expect.closeTo(20)])
})

test('soft actors bump into each other, and pass through what they may not collide with', async () => {
  const { world, add, frames } = await openWorld()
  const { actor, body } = await add('A', { position: [0, -100] })
  const { actor: other } = await add('B', { position: [0, 20], size: [60, 60] })
  frames(120)
  expect(world.check_bumped('A', 'B')).toBe(true)
  expect(other.get_position().y).toBeGreaterThan(-60)
  body.prevent_collision_with_edges([BOTTOM])
  frames(120)
  expect(actor.has_left_stage()).toBe(true)
  expect(other.get_position().y).toBeLessThan(-100)
  world.destroy_body('B')
  frames(1)
  expect(world.collision_list.has('B', '1')).toBe(false)
})

test('a soft actor comes back where it was put, and falls while it changes its costumes', async () => {
  const { stage, world, add, frames } = await openWorld()
  const { actor } = await add('A', { position: [0, -100] })
  frames(10)
  actor.set_visible(false)
  frames(2)
  actor.set_position(50, 90)
  frames(2)
  expect(actor.get_position()).toEqual({ x: 50, y: 90 })
  actor.set_visible(true)
  for (let costume = 0; costume < 12; costume++) {
    frames(5)
    actor.set_current_style('STYLE')
  }
  expect(actor.get_position().y).toBeLessThan(-80)
  // Without a picture there is no body, and nothing that holds the actor.
  await addActor(stage, 'BARE')
  const bare = stage.data.get_internal_actor('BARE')!
  bare.remove_style('STYLE')
  world.create_body({ actor_id: 'BARE', forceable: true, elastic: true })
  bare.set_position(30, 40)
  frames(2)
  expect(bare.get_position()).toEqual({ x: 30, y: 40 })
})

test('the picture bends with the body, and has its effects back afterwards', async () => {
  const { stage, world, add, frames } = await openWorld({ webgl: true })
  const { actor, body } = await add('A', { picture: [['red', 'blue']] }, false)
  world.set_gravity(0, 0)
  const effects = valueOf(actor.get_effects())
  effects.set_brightness(100)
  body.set_elastic(true)
  frames(2)
  const colours = () => [-60, -45, 45, 60].map((x) => colourAt(stage, x, 0))
  const [white, red, blue] = ['#ffffffff', '#ff0000ff', '#0000ffff']
  expect(colours()).toEqual([white, red, blue, white])
  // The right half moves out.
  const { particle_system } = world
  const positions = particle_system.GetPositionBuffer().slice(0, particle_system.GetParticleCount())
  for (const position of positions) if (position.x > 1) position.x += 2
  body.get_elastic_body().on_tick()
  expect(colours()).toEqual([white, red, blue, blue])
  effects.set_brightness(0)
  effects.set_hue(90)
  expect(colours()).toEqual([white, red, blue, blue])
  body.set_elastic(false)
  frames(1)
  expect(colourAt(stage, 0, 0)).toBe('#000000ff')
  expect(actor.sprite.filters).toHaveLength(2)
})

test('a picture as thin as one row of particles shows, though it can’t bend', async () => {
  const { stage, world, add, frames } = await openWorld({ webgl: true })
  const picture = Array.from({ length: 15 }, (_, row) => [row === 7 ? 'red' : 'transparent'])
  const { actor } = await add('A', { size: [60, 60], picture }, false)
  world.set_gravity(0, 0)
  world.get_body('A')!.set_elastic(true)
  frames(2)
  expect([actor.get_position(), colourAt(stage, 0, 0)]).toEqual([{ x: 0, y: 0 }, '#ff0000ff'])
})

test('a word is one body, with all its letters', async () => {
  const { world, add, frames } = await openWorld({ webgl: true })
  world.set_gravity(0, 0)
  const word = [['red', 'transparent', 'blue', 'transparent', 'lime']]
  const { body } = await add('WORD', { size: [200, 50], picture: word }, false)
  body.set_elastic(true)
  frames(2)
  const xs = world.particle_system
    .GetPositionBuffer()
    .slice(0, world.particle_system.GetParticleCount())
    .map(({ x }) => x)
  expect([Math.min(...xs) < -8, Math.max(...xs) > 8]).toEqual([true, true])
})

test('particles that wait to be joined into a large elastic body are never copied', async () => {
  await openWorld()
  let writes = 0
  const m_buffer = new Proxy([], {
    set: (...change) => Reflect.set(...change) && Boolean((writes += 1)),
  })
  const queue = Object.assign(new b2StackQueue<number>(1), { m_buffer })
  for (let item = 1; item <= 100; item++) queue.Push(item)
  expect([writes, queue.Front()]).toEqual([100, 1])
})

test('a jelly can be dragged', async () => {
  // WebGL in software would take ten seconds.
  const { stage, find, mouse } = await playExample(jelly, 'canvas')
  stage.stop_rendering()
  const actor = find('JELLY')
  runFrames(stage, 90)
  await mouse.press(actor.get_position().x, actor.get_position().y + 30)
  await mouse.drag(90, 90)
  runFrames(stage, 20)
  // The actor's new shape hangs on the pointer, too.
  actor.set_scale(0.5)
  runFrames(stage, 150)
  expect(actor.get_position().x).toBeGreaterThan(50)
  expect(actor.get_position().y).toBeGreaterThan(30)
  await mouse.release(90, 90)
  runFrames(stage, 90)
  expect(actor.get_position().y).toBeLessThan(-50)
  const world = stage.physics!.get_world('SCENE')!
  expect([world.world.GetJointCount(), world.update_callbacks.size]).toEqual([0, 0])
})

test.each(seeds(2))('whatever happens, the world goes on: seed %d', async (seed) => {
  const random = makeDice(seed)
  const { stage, world, add, frames } = await openWorld()
  const failure = vi.spyOn(console, 'error')
  const size = (): [number, number] => [20 + random(80), 20 + random(80)]
  const actors = []
  for (const id of ['A', 'B', 'C', 'D']) actors.push((await add(id, { size: size() }, false)).actor)
  const costumes = actors.map(({ current_style }) => current_style!.texture_id)
  const truth = () => random(2) === 0
  const events: ((actor: Actor, body: ActorPhysics) => void)[] = [
    (actor) => actor.set_position(random(300) - 150, random(300) - 150),
    (actor) => actor.set_scale(random(20) / 10),
    (actor) => actor.set_rotation(random(7)),
    (actor) => actor.set_visible(truth()),
    (actor) => actor.set_flipped('vertical'),
    (actor) => void actor.update_texture_of_style('STYLE', costumes[random(4)]!),
    (_, body) => body.set_elastic(truth()),
    (_, body) => body.set_collidable(truth()),
    (_, body) => body.set_forceable(truth()),
    (_, body) => body.set_fixed_rotation(truth()),
    (_, body) => body.prevent_collision_with_actors(['A', 'B']),
    (_, body) => body.apply_force(random(9000), random(9000)),
    () => world.destroy_edges([BOTTOM]),
    () => world.create_edges([BOTTOM]),
    ({ id }) => void world.create_body({ actor_id: id, forceable: true, elastic: truth() }),
  ]
  for (let frame = 0; frame < 400; frame++) {
    for (let count = random(5); count > 0; count--) {
      const actor = actors[random(4)]!
      events[random(events.length)]!(actor, world.get_body(actor.id)!)
    }
    frames(1)
    expect(failure, `frame ${frame}`).not.toHaveBeenCalled()
    for (const actor of actors) {
      expect(Number.isFinite(actor.get_position().x), `frame ${frame}`).toBe(true)
    }
  }
  for (const actor of actors) actor.destroy()
  frames(2)
  expect(world.particle_system.GetParticleCount()).toBe(0)
  expect(stage.physics!.destroy_world('STAGE')).toBe(undefined)
  expect(failure).not.toHaveBeenCalled()
})
