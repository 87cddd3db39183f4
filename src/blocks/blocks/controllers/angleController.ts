import { create_dom, create_font_icon } from '#blocks/core/util/dom.ts'

import type { FieldNumber } from '../fields/fieldNumber.ts'
import { Controller } from './controller.ts'
import { fade } from './fade.ts'
import { SYMBOL } from './iconSymbols.ts'

/** The pointer snaps to these steps, in degrees. */
const ANGLE_INTERVAL = 15
const HALF_TURN = 180

/** A dial for directions: 0 is to the right, 90 is up. */
export class AngleController extends Controller {
  /** Of the field: true has 180 and no -180, false the other way round. */
  mod: boolean | undefined
  readonly degree_mark_major = create_mark(SYMBOL.DEGREE_MARK_MAJOR, 'degree-mark-major')
  readonly degree_mark_minor = create_mark(SYMBOL.DEGREE_MARK_MINOR, 'degree-mark-minor')
  readonly mask_top_clip = create_dom('div', 'mask-clip')
  readonly mask_bottom_clip = create_dom('div', 'mask-clip')
  readonly base_line = create_dom('div', 'base-line')
  readonly center = create_dom('div', 'center')
  readonly pointer_line = create_dom('div', 'pointer-line')
  readonly pointer_circle = create_dom('div', 'pointer-arrow-circle')
  readonly pointer = create_dom('div', 'pointer')

  constructor() {
    super()
    const arrow = create_mark(SYMBOL.DEGREE_POINTER, 'pointer-icon')
    arrow.setAttribute('fill', '#ffffff')
    this.pointer_circle.append(arrow)
    this.pointer.append(
      this.pointer_line,
      create_dom('div', 'pointer-arrow-wrapper', this.pointer_circle),
    )
    const mask = create_dom('div', 'mask-wrapper', [
      this.mask_top_clip,
      this.mask_bottom_clip,
      create_dom('div', 'white-circle'),
    ])
    const dial = create_dom('div', 'wrapper', [
      create_dom('div', 'grey-circle'),
      mask,
      this.base_line,
      this.center,
      this.pointer,
    ])
    const scale = create_dom('div', { class: 'tamber-controller angle-controller', tabindex: -1 }, [
      this.degree_mark_major,
      this.degree_mark_minor,
      dial,
    ])
    this.container.append(scale)
    this.bind_drag(scale, (event) => {
      this.update_angle_and_field_value(event.clientX, event.clientY)
    })
  }

  override show(field: FieldNumber): void {
    const colour = this.find_block(field)?.get_colour()
    if (!colour) return
    this.owner = field
    this.mod = field.mod_
    this.degree_mark_major.setAttribute('fill', String(colour))
    this.degree_mark_minor.setAttribute('fill', fade(colour, 0.4))
    for (const part of [this.base_line, this.center, this.pointer_line, this.pointer_circle]) {
      part.style.background = String(colour)
    }
    for (const clip of [this.mask_top_clip, this.mask_bottom_clip]) {
      clip.parentElement!.style.background = fade(colour, 0.2)
    }
    this.show_value(Number(field.get_value()))
    this.position()
  }
  override show_value(value: number): void {
    this.set_angle_value(this.field_to_angle_value(value))
  }
  field_to_angle_value(value: number): number {
    const angle = value % 360
    if (this.mod ? angle <= -HALF_TURN : angle < -HALF_TURN) return Math.round(angle + 360)
    if (this.mod ? angle > HALF_TURN : angle >= HALF_TURN) return Math.round(angle - 360)
    return Math.round(angle)
  }
  update_angle_and_field_value(x: number, y: number): void {
    const { left, top, height } = this.base_line.getBoundingClientRect()
    const degrees = (Math.atan2(top + height / 2 - y, x - left) * HALF_TURN) / Math.PI
    let angle = Math.round(degrees / ANGLE_INTERVAL) * ANGLE_INTERVAL || 0
    if (this.mod === true && angle === -HALF_TURN) angle += ANGLE_INTERVAL
    if (this.mod === false && angle === HALF_TURN) angle -= ANGLE_INTERVAL
    this.set_angle_value(angle)
    this.give_value(angle)
  }
  /** Turns the pointer, and tints what lies between it and the base line. */
  set_angle_value(angle: number): void {
    this.pointer.style.transform = `translateY(-50%) rotate(${-angle || 0}deg)`
    const [top, bottom] = angle > 0 ? [-angle, HALF_TURN] : [0, HALF_TURN - angle]
    this.mask_top_clip.style.transform = `rotate(${top}deg)`
    this.mask_bottom_clip.style.transform = `rotate(${bottom}deg)`
  }
}

function create_mark(symbol: string, name: string): SVGSVGElement {
  const mark = create_font_icon(symbol)
  mark.setAttribute('class', `tamberIcon ${name}`)
  return mark
}
