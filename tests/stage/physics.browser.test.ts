/*
 * Runs physics worlds in a real browser and checks where actors come to rest, what they touch and
 * what their bodies report. Most tests open a stage with walls, add an actor together with its
 * body, run a fixed number of frames and read the rounded place of the actor. The library has to
 * be loaded before a world is made, and an actor has to exist before its body. The expected places
 * follow from a scale of 10 stage units to one unit of the library and from frames of a sixtieth
 * of a second. An actor without a size of its own is 20 by 20, so it lies on the floor at a height
 * of -40.
 */
import { b2PolygonShape } from '@box2d/core'
import { afterEach, expect, test, vi } from 'vitest'

import type { Actor } from '#stage/actor/actor.ts'
import { allMakers } from '#stage/components/allMakers.ts'
import { PHYSICS_TIME_STEP } from '#stage/physics/physicsUnits.ts'
import type { PhysicsBodyOptions } from '#stage/physics/sceneWorld.ts'
import { RotationType, StageEdge } from '#stage/stageTypes.ts'

import { ball } from './examples/ball.ts'
import { boxes } from './examples/boxes.ts'
import { playExample } from './examples/playExample.ts'
import { type ActorSetting, addActor, closeStages, openStage, runFrames } from './openStage.ts'
import { mouseOn } from './pointer.ts'

afterEach(closeStages)

const { BOTTOM, TOP, LEFT } = StageEdge

/** 200 by 100 units with four walls, without gravity unless it is told. */
async function openWorld({ gravity = 0 } = {}) {
  const stage = await openStage({ resolution: 2, makers: allMakers })
  // Without waiting here, create_world would return undefined.
  await stage.physics!.init()
  const world = stage.physics!.create_world('STAGE')!
  world.create_edges(Object.values(StageEdge))
  // Tests give gravity as a positive pull to the ground. On the stage y grows upwards, hence the
  // minus.
  world.set_gravity(0, -gravity)
  const add = async (id: string, options: Partial<PhysicsBodyOptions>, setting?: ActorSetting) => {
    const actor = await addActor(stage, id, setting)
    // The options come last, so a test can switch collidable off again.
    const body = world.create_body({ actor_id: id, collidable: true, ...options })!
    return { actor, body }
  }
  return { stage, world, add, frames: (count: number) => runFrames(stage, count) }
}

/**
 * Resting bodies settle with tiny offsets, so places are compared in whole units.
 */
const placeOf = (actor: Actor) => {
  const { x, y } = actor.get_position()
  // Not -0.
  return [Math.round(x) + 0, Math.round(y) + 0]
}

test('a world is there once the library has loaded, and goes with its scene', async () => {
  const stage = await openStage({ makers: allMakers })
  const physics = stage.physics!
  expect(physics.create_world('STAGE')).toBe(undefined)
  await physics.init()
  expect(physics.create_world('elsewhere')).toBe(undefined)
  const world = physics.create_world('STAGE', 0)!
  // The library's own y axis points down, so the default pull to the ground is positive here,
  // unlike in set_gravity.
  expect(world.world.GetGravity()).toMatchObject({ x: 0, y: 50 })
  await addActor(stage, 'A')
  world.create_body({ actor_id: 'A', forceable: true })
  stage.scenes.destroy_scene('STAGE')
  // The new scene has the same id as the old one. It must not inherit the old world, and that
  // world must not be stepped any further.
  stage.scenes.load_scene('STAGE')
  expect(physics.get_world('STAGE')).toBe(undefined)
  expect(world.world.GetBodyCount()).toBe(1)
  const step = vi.spyOn(world.world, 'Step')
  runFrames(stage, 1)
  expect(step).not.toHaveBeenCalled()
  expect(physics.destroy_world('STAGE')).toBe(undefined)
  // A scene without a world is passed over quietly, while an unknown id gives a failure as a
  // return value, not as an exception.
  expect(physics.destroy_world('nope')?.error.message).toBe('Can not find world with id nope')
})

test('a box falls onto the border of the view, and keeps touching it while it rests', async () => {
  const { world, add, frames } = await openWorld({ gravity: 50 })
  // The actor's pivot lies beside the middle: position and body differ.
  const { actor } = await add('A', { forceable: true })
  actor.set_pivot_by_stage_point(5, 5)
  const { actor: other } = await add('B', { forceable: true }, { position: [0, 25] })
  frames(90)
  // The middle of A rests at -40, and its pivot lies 5 to the right and 5 above that. B lies one
  // box height higher, at -20.
  expect([actor, other].map(placeOf)).toEqual([
    [5, -35],
    [0, -20],
  ])
  for (let frame = 0; frame < 200; frame++) {
    frames(1)
    // Setting the style again in between must not break off the contact, not even for a single
    // frame.
    if (frame % 20 === 0) other.set_current_style('STYLE')
    expect([
      world.check_collision_with_edge('A'),
      world.check_collision_with_edge('A', BOTTOM),
      world.check_bumped('A', 'B'),
    ]).toEqual([true, true, true])
  }
  expect(world.check_collision_with_edge('A', TOP)).toBe(false)
  expect(world.check_collision_with_edge('B', BOTTOM)).toBe(false)
  actor.set_visible(false)
  expect(world.check_bumped('B', 'A')).toBe(false)
})

// Without collidable the actor falls freely through the floor. A step adds 50 / 60 to its speed,
// so after 60 steps it has fallen 10 * 50 / 3600 * (1 + 2 + ... + 60), about 254 units. The touch
// is still reported on the way through.
test.each<[what: string, options: Partial<PhysicsBodyOptions>, height: number, touches: boolean]>([
  ['neither', { collidable: false }, 0, false],
  ['only collidable', {}, 0, false],
  ['only forceable', { collidable: false, forceable: true }, -254, true],
  ['both', { forceable: true }, -40, true],
])('an actor that is %s', async (_, options, height, touches) => {
  const { world, add, frames } = await openWorld({ gravity: 50 })
  const { actor } = await add('A', options)
  let hasTouched = false
  for (let frame = 0; frame < 60; frame++) {
    frames(1)
    // The touch is remembered, because an actor that falls through the floor has long left it when
    // the loop ends.
    hasTouched ||= world.check_collision_with_edge('A', BOTTOM)
  }
  expect(placeOf(actor)).toEqual([0, height])
  expect(hasTouched).toBe(touches)
})

test('a host can add bodies of its own', async () => {
  const { world, add, frames } = await openWorld({ gravity: 50 })
  await add('A', { forceable: true })
  // This body belongs to no actor and no edge, yet actors have to rest on it. SetAsBox takes half
  // sizes: the ground is 100 by 20 stage units with its middle at -30, so its top at -20 stops the
  // box well above the floor.
  const ground = world.world.CreateBody({ position: { x: 0, y: 3 } })
  ground.CreateFixture({ shape: new b2PolygonShape().SetAsBox(5, 1) })
  const isDown = () => world.check_collision_with_edge('A', BOTTOM)
  frames(60)
  expect(isDown()).toBe(false)
  // Destroying a body wakes those that touch it, so the box falls on even if it had gone to sleep.
  world.world.DestroyBody(ground)
  frames(60)
  expect(isDown()).toBe(true)
})

test('walls are made up to the first edge that is none', async () => {
  const { stage } = await openWorld()
  const world = stage.physics!.create_world('STAGE')!
  world.create_edges([TOP, 16, LEFT])
  // LEFT is a real edge but comes after the 16, so it is not made. The walls that openWorld made
  // before do not show up here either.
  expect([...world.edge_list.keys()]).toEqual([TOP])
})

test('an actor keeps its direction, whether or not its picture turns', async () => {
  const { add, frames } = await openWorld()
  const { actor, body } = await add('A', { forceable: true })
  actor.set_rotation_type(RotationType.LEFT_RIGHT)
  actor.set_rotation(Math.PI / 2)
  // The frames give the body a chance to write its own angle back to the actor. The direction must
  // survive that, or the next move would not go straight up.
  frames(2)
  actor.move_forward(10)
  expect(placeOf(actor)).toEqual([0, 10])
  actor.set_rotation_type(RotationType.ALL)
  body.set_fixed_rotation(false)
  // The body is turned directly, as a collision would do it. Its angle runs the other way round
  // because its y axis points down, so -1 arrives at the actor as 1.
  body.physics_body.set_rotation(-1)
  frames(1)
  expect(actor.get_rotation()).toBeCloseTo(1)
})

test('an actor turns about its pivot, and its body with it', async () => {
  const { add, frames } = await openWorld()
  const { actor } = await add('A', {}, { size: [40, 10] })
  // The pivot moves to the left end of the bar. After a quarter turn that end is still at -20, and
  // the middle, which was 20 to its right, is now 20 above it.
  actor.set_pivot_by_stage_point(-20, 0)
  actor.set_rotation(Math.PI / 2)
  frames(2)
  expect([placeOf(actor), actor.get_center_position().y]).toEqual([[-20, 0], expect.closeTo(20)])
})

test('what rests on others falls when they go, and sleepers wake for a new gravity', async () => {
  const { world, add, frames } = await openWorld({ gravity: 50 })
  const { actor: shelf } = await add('SHELF', {}, { size: [40, 10] })
  const { actor } = await add('A', { forceable: true }, { position: [0, 15] })
  const isAsleep = () => !world.get_body('A')!.get_normal_body().body.IsAwake()
  frames(90)
  // The shelf's top is at 5 and half a box is 10, which makes 15. The box has to be asleep at this
  // point, or the next step would not show that moving the shelf wakes it.
  expect([isAsleep(), placeOf(actor)]).toEqual([true, [0, 15]])
  shelf.set_position(70, 0)
  frames(90)
  expect([isAsleep(), placeOf(actor)]).toEqual([true, [0, -40]])
  world.set_gravity(0, 50)
  frames(90)
  expect(placeOf(actor)).toEqual([0, 40])
})

test('mass, density, friction and restitution', async () => {
  const { stage, add, frames } = await openWorld({ gravity: 50 })
  const { actor, body } = await add('A', { forceable: true, density: 0, friction: 0 })
  const values = () => [body.get_mass(), body.get_density(), body.get_friction()]
  // A density or friction of 0 falls back to 1 and 0.3. The box measures 2 by 2 in library units,
  // which gives a mass of 4.
  expect(values()).toEqual([expect.closeTo(4), 1, 0.3])
  body.set_mass(2)
  body.set_friction(0.9)
  expect(values()).toEqual([expect.closeTo(2), expect.closeTo(0.5), 0.9])
  actor.set_scale(2)
  // Doubling the scale makes the area 16. The density of 0.5 is kept, so the mass becomes 8, while
  // the friction that was set is back at 0.3.
  expect(values()).toEqual([expect.closeTo(8), expect.closeTo(0.5), 0.3])
  const { body: floor } = await add('FLOOR', {}, { position: [0, -45], size: [200, 10] })
  // The floor can't be moved, and there the given mass is taken as the density itself.
  floor.set_mass(3)
  expect(floor.get_density()).toBe(3)
  for (const one of [body, floor]) {
    // A mass of 0 must not spoil the density for good: the next mass has to take full effect
    // again.
    one.set_mass(0)
    one.set_mass(3)
  }
  expect([body.get_mass(), floor.get_density()]).toEqual([expect.closeTo(3), 3])
  // It lies there already when the floor becomes smooth.
  frames(90)
  // The sideways pull is a fifth of the weight, which friction can still hold, so the box stays
  // where it is.
  stage.physics!.get_world('STAGE')!.set_gravity(10, -50)
  frames(60)
  expect(placeOf(actor)[0]).toBe(0)
  // Box2D stores the mixed friction in the contact when two bodies meet. For a pair that already
  // touches, the new value has to reach that contact, or the box would stay put.
  floor.set_friction(0)
  frames(60)
  expect(placeOf(actor)[0]).toBeGreaterThan(20)
})

test('a figure stands on its feet, whatever else is in its picture', async () => {
  const { add, frames } = await openWorld({ gravity: 50 })
  // A stray pixel at the top, and two feet that don't touch the body.
  const rows = Array.from({ length: 30 }, (_, y) =>
    Array.from({ length: 30 }, (_x, x) => {
      const isFoot = y > 24 && (x < 5 || x > 24)
      return (y === 0 && x === 15) || (y > 9 && y < 20) || isFoot ? 'red' : 'transparent'
    }),
  )
  const picture = { size: [30, 30] as [number, number], picture: rows }
  const { actor } = await add('A', { forceable: true }, picture)
  frames(90)
  // The feet end 15 below the middle of the picture, so it rests at -35. If the body alone
  // counted, its lower rim 5 below the middle would let it sink to -45.
  expect(placeOf(actor)).toEqual([0, -35])
})

test.each([
  ['a thin line', (_: number, y: number) => y === 10],
  ['a field of dots', (x: number, y: number) => y > 9 && x % 2 === 1 && y % 2 === 0],
])('others lie on %s', async (_, isOpaque) => {
  const { add, frames } = await openWorld({ gravity: 50 })
  // A cell covers 2 by 2 units. In both pictures the first opaque row is row 10, whose upper rim
  // lies exactly at height 0, so the box rests at 10 each time.
  const picture = Array.from({ length: 20 }, (_row, y) =>
    Array.from({ length: 50 }, (_cell, x) => (isOpaque(x, y) ? 'red' : 'transparent')),
  )
  await add('GROUND', {}, { size: [100, 40], picture })
  const { actor } = await add('A', { forceable: true }, { position: [0, 30] })
  frames(90)
  expect(placeOf(actor)).toEqual([0, 10])
})

test('what can be moved falls, also without a picture or with a mass of 0', async () => {
  const { stage, world, add, frames } = await openWorld({ gravity: 50 })
  const { actor: light, body } = await add('LIGHT', { forceable: true })
  body.set_mass(0)
  const { actor: bare } = await add('BARE', { forceable: true }, { position: [60, 0] })
  stage.data.get_internal_actor('BARE')!.remove_style('STYLE')
  // The body is made once more after the style is gone, so there is no picture to take a shape
  // from.
  world.create_body({ actor_id: 'BARE', forceable: true })
  frames(30)
  expect([light, bare].map((actor) => actor.get_position().y < -20)).toEqual([true, true])
})

test.each([false, true])(
  'places, turns, speeds and forces that are no numbers change nothing, elastic: %s',
  async (elastic) => {
    const { add, frames } = await openWorld()
    const { actor, body } = await add('A', { forceable: true, elastic }, { size: [50, 50] })
    // One such value inside the solver would spread to everything it computes, so each setter has
    // to turn it down by itself.
    for (const value of [NaN, Infinity]) {
      actor.set_position(value, 0)
      actor.set_rotation(value)
      body.set_linear_velocity(0, value)
      body.apply_force(value, value)
    }
    // A speed of 2 for 30 frames covers 1 library unit, which is 10 on the stage. The actor gets
    // there only if no earlier call left a trace.
    body.set_linear_velocity(2, 0)
    frames(30)
    expect(placeOf(actor)).toEqual([10, 0])
  },
)

test('a lasting force acts for whole frames, and its end is told, even if the actor goes', async () => {
  const { add, frames } = await openWorld()
  const { actor, body } = await add('A', { forceable: true })
  const calls: string[] = []
  // The force of 60 times the mass adds a speed of 1 in each step. A duration of 0.4 steps holds
  // no whole step and pushes nothing, while 2.4 steps push twice and end in the third frame. The
  // final speed of 2 proves both.
  const push = (name: string, steps: number) =>
    body.apply_force_in_time({
      time: steps * PHYSICS_TIME_STEP,
      ...{ x: 0, y: 60 * body.get_mass() },
      on_complete: () => calls.push(name),
    })
  push('none', 0.4)
  push('two', 2.4)
  frames(1)
  expect(calls).toEqual(['none'])
  frames(1)
  expect(calls).toEqual(['none'])
  frames(1)
  expect(calls).toEqual(['none', 'two'])
  expect(body.get_linear_velocity()).toEqual({ x: 0, y: expect.closeTo(2) })
  expect(body.get_velocity_direction()).toBe(90)
  push('long', 100)
  // The force would last for 100 steps, but its end is told soon after the actor is gone, so
  // nobody waits for it in vain.
  actor.destroy()
  frames(2)
  expect(calls).toEqual(['none', 'two', 'long'])
})

test('actors pass through what they may not collide with', async () => {
  const { world, add, frames } = await openWorld({ gravity: 50 })
  const { actor, body } = await add('A', { forceable: true }, { position: [0, -40] })
  const { actor: other } = await add('B', { forceable: true }, { position: [0, -10] })
  frames(60)
  // Forbidding and allowing the edge between two frames must leave the box lying on the floor as
  // before.
  body.prevent_collision_with_edges([BOTTOM])
  body.enable_collision_with_edges([BOTTOM])
  frames(60)
  expect([placeOf(actor), placeOf(other)]).toEqual([
    [0, -40],
    [0, -20],
  ])
  // Telling B alone is enough for the pair. A then drops through the floor it may no longer touch,
  // and B passes through A and takes its place at -40.
  world.get_body('B')!.prevent_collision_with_actors(['A'])
  body.prevent_collision_with_edges([BOTTOM])
  frames(60)
  expect(actor.has_left_stage()).toBe(true)
  expect(placeOf(other)).toEqual([0, -40])
})

test('a ball is round to the others, and what is tiny pushes nobody away', async () => {
  const { stage, world, add, frames } = await openWorld({ gravity: 50 })
  const { actor } = await add('A', {}, { size: [40, 40] })
  const disc = document.createElement('canvas')
  Object.assign(disc, { width: 200, height: 200 })
  const pen = disc.getContext('2d')!
  // An angle of 7 is more than a full turn, so the circle is closed.
  pen.arc(100, 100, 100, 0, 7)
  pen.fill()
  await stage.textures.load_texture('DISC', disc)
  actor.update_texture_of_style('STYLE', 'DISC')
  actor.set_scale(0.2)
  const body = world.get_body('A')!
  body.set_forceable(true)
  frames(1)
  // At a scale of 0.2 the radius is 20 units or 2 in the library, so a round shape weighs about 4
  // times pi. A square one would weigh 16, about 27 percent more.
  expect(body.get_mass() / (Math.PI * 4)).toBeCloseTo(1, 1)
  actor.set_position(0, -30)
  const { actor: seed } = await add('SEED', {}, { position: [0, 10] })
  const { actor: near } = await add('NEAR', { forceable: true }, { position: [30, -40] })
  for (const scale of [0, 1e-9, 1e-4]) {
    seed.set_scale(scale, 1)
    // The shrunken seed is put right into the middle of NEAR, where a body of normal size would
    // push it aside.
    seed.set_position(30, -40)
    frames(20)
  }
  expect(placeOf(near)).toEqual([30, -40])
})

test('a drag pulls the actor through the world, until it ends or is broken off', async () => {
  const { stage, world, add, frames } = await openWorld({ gravity: 50 })
  const { actor, body } = await add('A', { forceable: true }, { position: [0, -40] })
  await add('SHELF', {}, { position: [0, 0], size: [60, 10] })
  const mouse = mouseOn(stage)
  stage.render()
  await mouse.press(0, -40)
  await mouse.drag(0, 40)
  frames(30)
  // The shelf is in the way.
  expect(placeOf(actor)).toEqual([0, -15])
  // While a drag holds the actor, a new position is not taken over. The box stays under the shelf,
  // whose lower side at -5 stops its middle at -15.
  actor.set_position(80, 0)
  expect(placeOf(actor)).toEqual([0, -15])
  await mouse.drag(80, 40)
  frames(30)
  expect(placeOf(actor)[0]).toBeGreaterThan(60)
  // The button is still down here. The break alone has to remove the joint, and the box falls
  // although the mouse still points at a height of 40.
  stage.events.emit_break_event('A')
  expect([body.mouse_joint, world.world.GetJointCount()]).toEqual([undefined, 0])
  frames(90)
  expect(placeOf(actor)[1]).toBe(-40)
  await mouse.release(80, 40)
})

test('the debug view lies exactly above the stage, and leaves with it', async () => {
  const stage = await openStage({ resolution: 2, makers: allMakers })
  const physics = stage.physics!
  // Two calls at the same time must not lead to two overlays.
  await Promise.all([physics.init(true), physics.init(true)])
  // The first canvas of the page is the stage itself.
  const overlays = () => [...document.querySelectorAll('canvas')].slice(1)
  const [overlay, ...others] = overlays()
  expect(others).toEqual([])
  // The canvas has two pixels per unit and its origin up left, so the stage's middle lies at pixel
  // 200, 100. The limit of 60 lets lines count as drawn but not the fainter filling.
  const isDrawn = (x: number, y: number) =>
    overlay!.getContext('2d')!.getImageData(200 + 2 * x, 100 - 2 * y, 1, 1).data[3]! > 60
  physics.create_world('STAGE')!.create_edges([BOTTOM])
  await addActor(stage, 'A')
  physics.get_world('STAGE')!.create_body({ actor_id: 'A', collidable: true })
  runFrames(stage, 1)
  const points: [number, number][] = [
    [0, 10],
    [0, 5],
    [-10, 0],
    [40, -49.5],
    [40, -48],
  ]
  // The box's outline is hit at its top and left side and the floor's line at -49.5. Points 5 and
  // 1.5 units away from a line count as empty, so the overlay can't be shifted or scaled
  // unnoticed.
  expect(points.map(([x, y]) => isDrawn(x, y))).toEqual([true, false, true, true, false])
  physics.destroy_all_worlds()
  // No frame runs in between: destroying the worlds has to wipe the overlay itself.
  expect(isDrawn(0, 10)).toBe(false)
  stage.destroy()
  expect(overlays()).toEqual([])
})

test('the debug view shows nothing of a scene that is gone', async () => {
  const stage = await openStage({ makers: allMakers })
  await stage.physics!.init(true)
  const overlay = [...document.querySelectorAll('canvas')][1]!
  // Counts colour parts above 0, not pixels. It only matters whether anything is drawn.
  const countPoints = () =>
    overlay
      .getContext('2d')!
      .getImageData(0, 0, overlay.width, overlay.height)
      .data.filter((part) => part > 0).length
  await addActor(stage, 'JELLY', { size: [50, 50] })
  stage.physics!.create_world('STAGE')!.create_body({ actor_id: 'JELLY', elastic: true })
  stage.physics!.get_world('STAGE')!.get_body('JELLY')!.set_forceable(true)
  runFrames(stage, 2)
  expect(countPoints()).toBeGreaterThan(0)
  stage.scenes.destroy_scene('STAGE')
  runFrames(stage, 1)
  expect(countPoints()).toBe(0)
})

test('a stack of boxes stands until one is pulled out', async () => {
  const { stage, find, mouse } = await playExample(boxes)
  // The stage's own loop is stopped, so runFrames alone decides how many frames pass.
  stage.stop_rendering()
  runFrames(stage, 1200)
  const places = () => [0, 1, 2, 3, 4].map((index) => placeOf(find(`BOX_${index}`)))
  const stack = [-95, -65, -35, -5, 25].map((y) => [0, y])
  expect(places()).toEqual(stack)
  // The box that is pulled is the second from below, so those above it lose their support.
  await mouse.press(0, -65)
  await mouse.drag(100, -65)
  runFrames(stage, 30)
  await mouse.release(100, -65)
  runFrames(stage, 300)
  expect(places()).not.toEqual(stack)
  // No box may sink below the height of the lowest one in the stack, even after the fall.
  for (const [, y] of places()) expect(y).toBeGreaterThanOrEqual(-95)
})

test('a ball rolls down a slope', async () => {
  const { stage, find } = await playExample(ball)
  stage.stop_rendering()
  runFrames(stage, 300)
  const { x, y } = find('BALL').get_position()
  expect([x > 60, y < -75]).toEqual([true, true])
  // Pixi counts clockwise turns as positive, which is how a ball rolls to the right. More than pi
  // means over half a turn, so the ball has not merely slid.
  expect(find('BALL').get_pixi_rotation()).toBeGreaterThan(Math.PI)
})
