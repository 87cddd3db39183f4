import { Container, Graphics, Text } from 'pixi.js'

import { valueToText } from '#base/values.ts'
import type { Actor, ActorChange } from '#stage/actor/actor.ts'
import { get_actor_center } from '#stage/actor/actorPlacement.ts'
import { clamp_range, type Point, type Size } from '#stage/geometry.ts'
import { ActorDialogType } from '#stage/stageTypes.ts'

import { ACTOR_BUBBLE_TEXT_STYLE } from './textStyles.ts'

const MIN_WIDTH = 108
const MAX_WIDTH = 248
const TEXT_PADDING = 20
const CORNER_RADIUS = 16

const WHITE = { color: 0xffffff }
const SHADOW = { color: 0x000000, alpha: 0.3 }

/** What an actor says or thinks. It follows the actor, upright, and stays inside the stage. */
export class ActorBubbleDialog {
  readonly #actor: Actor
  readonly #stage: Size
  readonly #root: Container
  readonly #body = new Graphics()
  readonly #text = new Text({ label: 'text', style: ACTOR_BUBBLE_TEXT_STYLE })
  /** The circles that lead from a thought to its thinker. */
  readonly #bubbles = new Graphics({ label: 'bubbles' })
  #type: ActorDialogType
  #width = 0

  constructor(actor: Actor, type: ActorDialogType, stage: Size) {
    this.#actor = actor
    this.#type = type
    this.#stage = stage
    // An actor under its neighbour's words can still be pressed.
    this.#root = new Container({ label: actor.id, eventMode: 'none' })
    this.#root.addChild(this.#body, this.#text, this.#bubbles)
    actor.wrapper.container.addChild(this.#root)
    actor.add_listener('change', this.#onChange)
    this.update_dialog_style()
  }

  update(value: unknown, type: ActorDialogType): void {
    const text = valueToText(value)
    if (text !== this.#text.text || type !== this.#type) {
      this.#text.text = text
      this.#type = type
      this.update_dialog_style()
    }
    this.update_dialog_position()
  }

  /** Draws the bubble as large as its text. */
  update_dialog_style(): void {
    const width = clamp_range(MIN_WIDTH, MAX_WIDTH, this.#text.width + 2 * TEXT_PADDING)
    const height = this.#text.height + 30
    this.#width = width
    this.#body.clear()
    this.#bubbles.clear()
    this.#bubbles.visible = this.#type === ActorDialogType.THINKING
    if (this.#type === ActorDialogType.SAYING) {
      this.#drawBody(width, height, CORNER_RADIUS, (dx, dy, fill) =>
        this.#body
          .poly([24.8, height, 19.8 + dx, height + 25 + dy, 49.8 + dx, height + dy])
          .fill(fill),
      )
    } else if (this.#type === ActorDialogType.THINKING) {
      this.#drawBody(width, height, height > 80 ? 40 : height / 2, (dx, dy, fill) =>
        this.#bubbles
          .ellipse(25 + dx, height + 20 + dy, 13, 10)
          .ellipse(5 + dx, height + 40 + dy, 8, 6)
          .fill(fill),
      )
    }
  }

  /** Above the actor's picture, or beside that place where the stage ends. */
  update_dialog_position(): void {
    const centre = get_actor_center(this.#actor, this.#actor.sprite.position)
    const root = this.#root
    root.scale.x = 1
    this.#text.scale.x = 1
    this.#text.x = this.#width === MIN_WIDTH ? (MIN_WIDTH - this.#text.width) / 2 : TEXT_PADDING
    this.#text.y = TEXT_PADDING
    root.position.set(centre.x, centre.y - this.#actor.get_height() / 2 - root.height)
    this.#keepInside(centre)
  }

  destroy(): void {
    if (this.#root.destroyed) return
    this.#actor.remove_listener('change', this.#onChange)
    this.#root.destroy({ children: true })
  }

  /** First the shadow, one unit to the right and below, then the shape itself. */
  #drawBody(
    width: number,
    height: number,
    radius: number,
    drawTail: (dx: number, dy: number, fill: typeof WHITE) => void,
  ): void {
    drawTail(1, 1, SHADOW)
    this.#body.roundRect(0, 0, width + 1, height + 1, radius).fill(SHADOW)
    drawTail(0, 0, WHITE)
    this.#body.roundRect(0, 0, width, height, radius).fill(WHITE)
  }

  /** All four sides are judged by the place above the actor. */
  #keepInside(centre: Point): void {
    const root = this.#root
    const { minX, maxX, minY, maxY } = root.getLocalBounds()
    const right = this.#stage.width / 2
    const bottom = this.#stage.height / 2
    const { x, y } = root.position
    if (x + maxX > right) {
      // Mirrored it lies to the actor's left; the text is mirrored once more, to stay readable.
      root.scale.x = -1
      this.#text.scale.x = -1
      this.#text.x = this.#width - this.#text.x
      root.x = Math.max(Math.min(centre.x, right), this.#width - right)
    } else if (x + minX < -right) root.x = -right
    if (y + minY < -bottom) root.y = -bottom
    if (y + maxY > bottom) root.y = bottom - (maxY - minY)
  }

  readonly #onChange = ({ position, scale, rotation }: ActorChange) => {
    if (position || scale || rotation !== undefined) this.update_dialog_position()
  }
}
