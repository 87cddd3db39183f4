import { type b2Body, type b2Contact, b2ContactListener } from '@box2d/core'
import type { b2ParticleSystem } from '@box2d/particles'

import { collision_key } from './physicsUnits.ts'

/** Bodies that a host has made may have no id. */
const idOf = (body: b2Body): string | undefined => body.GetUserData()

const keyOf = (a: string, b: string) => (a < b ? collision_key(a, b) : collision_key(b, a))

/**
 * The pairs of bodies that touch, by their ids. Only a step changes it: an actor that has a new look
 * since then has a new shape, too, which hasn't met anything yet.
 */
export class TouchRecord extends b2ContactListener {
  /** A pair may touch at many places. */
  readonly #contactCounts = new Map<string, number>()
  readonly #pairs = new Set<string>()

  has(a: string, b: string): boolean {
    return this.#pairs.has(keyOf(a, b))
  }

  override BeginContact(contact: b2Contact): void {
    this.#count(contact, 1)
  }

  override EndContact(contact: b2Contact): void {
    this.#count(contact, -1)
  }

  /** Call it after each step. Of particles the library doesn't tell: it has to be asked. */
  read_step(system: b2ParticleSystem): void {
    this.#pairs.clear()
    for (const pair of this.#contactCounts.keys()) this.#pairs.add(pair)
    const groups = system.GetGroupBuffer()
    for (const { indexA, indexB } of system.GetContacts().slice(0, system.GetContactCount())) {
      const [a, b] = [groups[indexA], groups[indexB]]
      if (a && b && a !== b) this.#pairs.add(keyOf(a.m_userData, b.m_userData))
    }
    for (const { index, body } of system.GetBodyContacts().slice(0, system.GetBodyContactCount())) {
      const id = idOf(body)
      if (id) this.#pairs.add(keyOf(groups[index]!.m_userData, id))
    }
  }

  clear(): void {
    this.#contactCounts.clear()
    this.#pairs.clear()
  }

  #count(contact: b2Contact, change: 1 | -1): void {
    const a = idOf(contact.GetFixtureA().GetBody())
    const b = idOf(contact.GetFixtureB().GetBody())
    if (!a || !b) return
    const key = keyOf(a, b)
    const count = (this.#contactCounts.get(key) ?? 0) + change
    if (count) this.#contactCounts.set(key, count)
    else this.#contactCounts.delete(key)
  }
}
