import { afterEach, expect, test, vi } from 'vitest'

import { EaseType } from '#stage/eases.ts'
import { TweenTimeline } from '#stage/tweenTimeline.ts'

import { addActor, closeStages, openStage } from './openStage.ts'

afterEach(closeStages)

async function stageWithActor() {
  const stage = await openStage()
  const actor = await addActor(stage, 'A')
  return { stage, actor, animation: stage.stage_animation }
}

test('an actor moves on a straight line from where it is when the move begins', async () => {
  const { actor, animation } = await stageWithActor()
  const way: { x: number; y: number }[] = []
  const steps: string[] = []
  const move = animation.compose_tween('A', {
    variation_type: 'to',
    tween_vars: {
      position_x: 60,
      position_y: 40,
      delay: 0.05,
      duration: 0.1,
      on_start: () => steps.push('start'),
      on_complete: () => steps.push('complete'),
    },
  })
  actor.set_position(20, 20)
  actor.add_listener('change', () => way.push(actor.get_position()))
  await move
  expect(actor.get_position()).toEqual({ x: 60, y: 40 })
  expect(steps).toEqual(['start', 'complete'])
  expect(way.length).toBeGreaterThan(1)
  for (const { x, y } of way) expect(y).toBeCloseTo(20 + (x - 20) / 2)
})

test.each([0, -1, NaN])('a fade of %d seconds is over at once', async (duration) => {
  const { actor, animation } = await stageWithActor()
  const on_complete = vi.fn<() => void>()
  const fade = animation.compose_tween('A', {
    variation_type: 'from_to',
    tween_vars: { from: { alpha: 1 }, to: { alpha: 0.25, duration, on_complete } },
  })
  expect(actor.get_alpha()).toBe(0.25)
  expect(on_complete).toHaveBeenCalledTimes(1)
  await fade
})

test('who waits for an actor that is destroyed on its way goes on', async () => {
  const { stage, actor, animation } = await stageWithActor()
  const on_update = vi.fn<() => void>()
  const on_complete = vi.fn<() => void>()
  const tween_vars = { position_x: 60, duration: 1000, on_update, on_complete }
  const move = animation.compose_tween('A', { variation_type: 'to', tween_vars })
  animation.compose_timeline('A', [{ tween_opt: { variation_type: 'to', tween_vars } }])
  await expect.poll(() => on_update.mock.calls.length).toBeGreaterThan(1)
  actor.destroy()
  await move
  on_update.mockClear()
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
  expect(on_update).not.toHaveBeenCalled()
  expect(on_complete).not.toHaveBeenCalled()
  expect(animation.compose_tween('A', { variation_type: 'to', tween_vars })).toBe(undefined)
  expect(stage.actors.get_actor_ids()).toEqual([])
})

test('a timeline moves an actor in steps', async () => {
  const { actor, animation } = await stageWithActor()
  const places: string[] = []
  const step = (position_x: number) => {
    const on_complete = () => places.push(`${actor.get_position().x} ${actor.get_position().y}`)
    return {
      variation_type: 'to',
      tween_vars: { position_x, duration: 0.05, on_complete },
    } as const
  }
  await new Promise<void>((resolve) => {
    const entries = [
      { tween_opt: step(40), timeline_pos: 0 },
      { tween_opt: step(-40), timeline_pos: '+=0.05' },
    ]
    animation.compose_timeline('A', entries, { on_complete: resolve })
  })
  expect(places).toEqual(['40 0', '-40 0'])
})

test('tweens on the stage’s own frames end exactly where they should', async () => {
  const { stage, actor } = await stageWithActor()
  const { sprite } = actor
  const timeline = new TweenTimeline(stage.app)
  const ended = vi.fn<() => void>()
  sprite.position.set(10, 20)
  timeline.from(sprite, 0.05, { x: 0, y: 0, alpha: 0 })
  expect([sprite.x, sprite.y, sprite.alpha]).toEqual([0, 0, 0])
  timeline.to(stage.app.get_scene_container(), 0.02, { alpha: 0.3, ease: EaseType.BOUNCE })
  timeline.set_complete_handler(() => {
    // The next handler must not be lost with this one.
    timeline.to(sprite, 0.02, { x: 50 }).set_complete_handler(ended)
  })
  stage.start_rendering()
  await expect.poll(() => ended.mock.calls.length).toBe(1)
  expect([sprite.x, sprite.y, sprite.alpha]).toEqual([50, 20, 1])
  expect(stage.app.get_scene_container().alpha).toBe(0.3)
  expect(timeline.get_cache_size()).toBe(0)
})
