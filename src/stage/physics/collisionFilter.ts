/*
 * Reduces two fixtures, a fixture and a particle, or two particles to a pair of ids and lets one
 * callback decide. A fixture's id is its body's user data, a particle's that of its group.
 */
import { b2ContactFilter, type b2Fixture } from '@box2d/core'
import type { b2ParticleSystem } from '@box2d/particles'

type Question = (a: string, b: string) => boolean

/** Asks whether two bodies may collide, by their ids. */
export class CollisionFilter extends b2ContactFilter {
  readonly #mayCollide: Question

  constructor(may_collide: Question) {
    super()
    this.#mayCollide = may_collide
  }

  override ShouldCollide(a: b2Fixture, b: b2Fixture): boolean {
    return this.#mayCollide(a.GetBody().GetUserData(), b.GetBody().GetUserData())
  }

  override ShouldCollideFixtureParticle(
    fixture: b2Fixture,
    system: b2ParticleSystem,
    index: number,
  ): boolean {
    return this.#mayCollide(fixture.GetBody().GetUserData(), idOf(system, index))
  }

  override ShouldCollideParticleParticle(system: b2ParticleSystem, a: number, b: number): boolean {
    const groups = system.GetGroupBuffer()
    // Particles of one group pass before the callback is asked, so it needs no rule for them.
    return groups[a] === groups[b] || this.#mayCollide(idOf(system, a), idOf(system, b))
  }
}

const idOf = (system: b2ParticleSystem, index: number): string =>
  system.GetGroupBuffer()[index]?.m_userData ?? ''
