import { type b2Contact, b2ContactListener } from '@box2d/core'

import { collision_key } from './physicsUnits.ts'

const keyOf = (a: string, b: string) => (a < b ? collision_key(a, b) : collision_key(b, a))

/** The pairs of bodies that touch, by their ids, as the last step left them. */
export class TouchRecord extends b2ContactListener {
  /** A pair may touch at many places. */
  readonly #contactCounts = new Map<string, number>()

  has(a: string, b: string): boolean {
    return this.#contactCounts.has(keyOf(a, b))
  }

  override BeginContact(contact: b2Contact): void {
    this.#count(contact, 1)
  }

  override EndContact(contact: b2Contact): void {
    this.#count(contact, -1)
  }

  clear(): void {
    this.#contactCounts.clear()
  }

  #count(contact: b2Contact, change: 1 | -1): void {
    const a: string = contact.GetFixtureA().GetBody().GetUserData()
    const b: string = contact.GetFixtureB().GetBody().GetUserData()
    const key = keyOf(a, b)
    const count = (this.#contactCounts.get(key) ?? 0) + change
    if (count) this.#contactCounts.set(key, count)
    else this.#contactCounts.delete(key)
  }
}
