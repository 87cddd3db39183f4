import { hslToHex, toHsl } from '#base/colours.ts'

import { clamp_range, type Point } from '../geometry.ts'
import { drawTexture } from '../textures/textureDrawing.ts'
import type { Actor, ActorChange } from './actor.ts'
import { get_actor_center } from './actorPlacement.ts'

/** An actor's pen. It draws on the scene's one layer, which all pens share. */
export class Brush {
  readonly #actor: Actor
  readonly #context: CanvasRenderingContext2D | null
  #size = 1
  #color = '000000'
  #alpha = 1
  #hsl: [number, number, number] = [0, 0, 0]
  /** Where the next line starts, y down; set exactly while the pen is down. */
  #origin: Point | undefined
  #fillColor: string | undefined
  /** Set while a shape is recorded. */
  #fillPath: Point[] | undefined

  constructor(actor: Actor) {
    this.#actor = actor
    this.#context = actor.parent_scene.get_brush_ctx()
  }

  /** Leaves a dot. A pen that is down already stays as it is. */
  set_pen_down(): void {
    if (this.#origin) return
    const { x, y } = this.#actor.sprite.position
    this.#origin = { x, y }
    this.draw_line(x, y)
    this.#actor.add_listener('change', this.#follow)
  }

  set_pen_up(): void {
    this.#origin = undefined
    this.#actor.remove_listener('change', this.#follow)
  }

  /** A dot where the line starts, then the line with a flat end. */
  draw_line(x: number, y: number): void {
    const origin = this.#origin
    if (!origin) return
    this.#draw((context) => {
      context.lineWidth = this.#size * this.#resolution
      context.globalAlpha = this.#alpha
      context.strokeStyle = `#${this.#color}`
      context.fillStyle = `#${this.#color}`
      this.canvas_draw_circle(context, origin.x, origin.y)
      this.canvas_draw_line(context, origin.x, origin.y, x, y)
      this.#origin = { x, y }
    })
  }

  canvas_draw_line(
    context: CanvasRenderingContext2D,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
  ): void {
    const from = this.#toCanvas({ x: x1, y: y1 })
    const to = this.#toCanvas({ x: x2, y: y2 })
    context.lineJoin = 'round'
    context.beginPath()
    context.moveTo(from.x, from.y)
    context.lineTo(to.x, to.y)
    // An open path would have no round ends.
    context.closePath()
    context.stroke()
  }

  canvas_draw_circle(context: CanvasRenderingContext2D, x: number, y: number): void {
    const centre = this.#toCanvas({ x, y })
    context.beginPath()
    context.arc(centre.x, centre.y, (this.#size * this.#resolution) / 2, 0, 2 * Math.PI)
    context.fill()
  }

  /** Shows what was drawn, also on a stage that is stopped. */
  render(): void {
    this.#actor.parent_scene.update_brush()
    this.#actor.app.render()
  }

  set_size(size: number): void {
    this.#size = clamp_range(1, 10_000, size)
  }

  /** Takes the digits without "#"; what is no colour leaves hue, saturation and lightness. */
  set_color(digits: string): void {
    this.#color = digits
    this.#hsl = toHsl(`#${digits}`) ?? this.#hsl
  }

  set_alpha(alpha: number): void {
    this.#alpha = clamp_range(0, 1, alpha)
  }

  set_hue(degrees: number): void {
    this.#hsl[0] = ((degrees % 360) + 360) % 360
    this.#takeHsl()
  }

  set_saturation(saturation: number): void {
    this.#hsl[1] = clamp_range(0, 1, saturation)
    this.#takeHsl()
  }

  set_brightness(lightness: number): void {
    this.#hsl[2] = clamp_range(0, 1, lightness)
    this.#takeHsl()
  }

  get_size(): number {
    return this.#size
  }

  get_color(): string {
    return this.#color
  }

  get_alpha(): number {
    return this.#alpha
  }

  get_hue(): number {
    return this.#hsl[0]
  }

  get_saturation(): number {
    return this.#hsl[1]
  }

  get_brightness(): number {
    return this.#hsl[2]
  }

  /** What the other pens of the scene drew goes, too. */
  clear(): void {
    this.#draw((context) => context.clearRect(0, 0, context.canvas.width, context.canvas.height))
  }

  set_fill_color(digits: string): void {
    this.#fillColor = digits
  }

  /** From here on the actor's way is the outline of a shape. A second call starts over. */
  set_fill_start(): void {
    if (!this.#fillPath) this.#actor.add_listener('change', this.#record)
    this.#fillPath = []
    const { x, y } = this.#actor.sprite.position
    this.update_fill_point(x, y)
  }

  update_fill_point(x: number, y: number): void {
    this.#fillPath?.push({ x, y })
  }

  draw_fill_pattern(): void {
    const path = this.#fillPath
    if (!path) return
    this.#draw((context) => {
      context.fillStyle = `#${this.#fillColor || this.#color}`
      context.beginPath()
      for (const point of path.map(this.#toCanvas)) context.lineTo(point.x, point.y)
      context.closePath()
      context.fill()
      this.#fillPath = undefined
      this.#actor.remove_listener('change', this.#record)
    })
  }

  draw_text_stamp(
    text: string,
    size: number,
    alignment: CanvasTextAlign,
    rotation = this.#actor.get_pixi_rotation(),
  ): void {
    this.#draw((context) => {
      const { x, y } = this.#toCanvas(this.#actor.sprite.position)
      context.font = `bold ${size}px Arial , Microsoft YaHei`
      context.fillStyle = `#${this.#color}`
      context.globalAlpha = this.#alpha
      context.textBaseline = 'middle'
      context.textAlign = alignment
      context.translate(x, y)
      context.scale(this.#resolution, this.#resolution)
      context.rotate(rotation)
      context.fillText(text, 0, 0)
    })
  }

  /** The actor's picture as it stands there, without its transparency. */
  draw_image_stamp(): void {
    const { sprite } = this.#actor
    const centre = this.#toCanvas(get_actor_center(this.#actor, sprite.position))
    const width = this.#actor.get_width()
    const height = this.#actor.get_height()
    this.#draw((context) => {
      context.translate(centre.x, centre.y)
      context.scale(this.#resolution, this.#resolution)
      context.rotate(sprite.rotation)
      context.scale(sprite.scale.x < 0 ? -1 : 1, sprite.scale.y < 0 ? -1 : 1)
      drawTexture(context, sprite.texture, {
        left: Math.floor(-width / 2),
        top: Math.floor(-height / 2),
        width: Math.floor(width),
        height: Math.floor(height),
      })
    })
  }

  get #resolution(): number {
    return this.#actor.app.get_app_view_resolution()
  }

  #takeHsl(): void {
    this.#color = hslToHex(this.#hsl).slice(1)
  }

  /** Does nothing where the browser gave the scene no context. */
  #draw(draw: (context: CanvasRenderingContext2D) => void): void {
    const context = this.#context
    if (!context) return
    context.save()
    draw(context)
    context.restore()
    this.#actor.parent_scene.should_update_brush()
  }

  readonly #toCanvas = ({ x, y }: Point): Point => {
    const { width, height } = this.#actor.app.get_app_view_size()
    return { x: (width / 2 + x) * this.#resolution, y: (height / 2 + y) * this.#resolution }
  }

  readonly #follow = ({ position }: ActorChange) => {
    if (position) this.draw_line(position.x, position.y)
  }

  readonly #record = ({ position }: ActorChange) => {
    if (position) this.update_fill_point(position.x, position.y)
  }
}
