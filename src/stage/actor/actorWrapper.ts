import { Container } from 'pixi.js'

import { setOwner } from '../nodeOwners.ts'
import { WrapperType } from '../stageTypes.ts'
import type { Actor } from './actor.ts'

/** The place of one actor among the others: its picture, its bubble, the pens drawn at its depth. */
export class ActorWrapper {
  readonly type = WrapperType.ActorWrapper
  readonly id: string
  readonly container = new Container()
  readonly #actor: Actor

  constructor(actor: Actor) {
    this.id = actor.id
    this.#actor = actor
    this.container.label = actor.id
    this.container.addChild(actor.sprite)
    setOwner(this.container, this)
  }

  get_actor(): Actor {
    return this.#actor
  }
}
