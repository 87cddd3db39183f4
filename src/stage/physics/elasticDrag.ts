/*
 * Ties the particles near a point to a body without fixtures, so that they go where it goes. The
 * constructor picks them and registers a callback with the world, which copies the body's velocity
 * and place onto them until end() removes it.
 */
import { type b2Body, b2BodyType, b2Vec2 } from '@box2d/core'
import type { b2ParticleGroup } from '@box2d/particles'

import type { Point } from '../geometry.ts'
import type { SceneWorld } from './sceneWorld.ts'

/** A body for the pointer to pull, which takes the particles around it along. */
export class ElasticDrag {
  readonly body: b2Body
  readonly #world: SceneWorld
  #group: b2ParticleGroup | undefined
  /** Counted within their group, with their places beside the body. */
  #held: [index: number, offset: Point][] = []

  constructor(world: SceneWorld, group: b2ParticleGroup | undefined, point: Point) {
    this.#world = world
    this.body = world.world.CreateBody({ type: b2BodyType.b2_dynamicBody, position: point })
    // Without fixtures the body gets no mass by itself, so it takes that of the whole group, not
    // just of the held particles.
    this.body.SetMassData({ mass: group?.GetMass() ?? 0, center: new b2Vec2(), I: 0 })
    this.hold(group)
    world.update_callbacks.add(this.#pull)
  }

  /** A body that changes its look gets new particles. */
  hold(group: b2ParticleGroup | undefined): void {
    this.#group = group
    this.#held = []
    if (!group) return
    const system = this.#world.particle_system
    const centre = this.body.GetPosition()
    const reach = 2 * system.GetRadius()
    const positions = system.GetPositionBuffer()
    for (let index = 0; index < group.GetParticleCount(); index++) {
      const { x, y } = positions[group.GetBufferIndex() + index]!
      const offset = { x: x - centre.x, y: y - centre.y }
      // A square, not a circle: with a radius of 0.5, a particle at an offset of (1, 1) is held,
      // though about 1.41 away.
      if (Math.abs(offset.x) <= reach && Math.abs(offset.y) <= reach)
        this.#held.push([index, offset])
    }
  }

  end(): void {
    this.#world.update_callbacks.delete(this.#pull)
    this.#world.world.DestroyBody(this.body)
  }

  readonly #pull = () => {
    if (!this.#group) return
    const system = this.#world.particle_system
    const velocity = this.body.GetLinearVelocity()
    const { x, y } = this.body.GetPosition()
    for (const [index, offset] of this.#held) {
      // The group's start in the buffers can shift when other particles go, so it is read anew
      // each time.
      const particle = this.#group.GetBufferIndex() + index
      system.GetVelocityBuffer()[particle]!.Copy(velocity)
      system.GetPositionBuffer()[particle]!.Set(x + offset.x, y + offset.y)
    }
  }
}
