import { create_dom } from '#blocks/core/util/dom.ts'
import { clamp } from '#blocks/core/util/numbers.ts'

import type { FieldNumber } from '../fields/fieldNumber.ts'
import { Controller, type ControllerOption } from './controller.ts'
import { fade } from './fade.ts'

/** Of the rail, before it is scaled. */
const SLIDER_WIDTH = 140

export class SliderController extends Controller {
  min = 0
  max = 100
  readonly left_text_ele = create_dom('span', 'slider-text')
  readonly right_text_ele = create_dom('span', 'slider-text')
  readonly slider_rail = create_dom('div', 'slider-rail')
  readonly slider_track = create_dom('div', 'slider-track')
  readonly slider_handle = create_dom('div', 'slider-handle')

  constructor() {
    super()
    const parts = [this.slider_rail, this.slider_track, this.slider_handle]
    const wrapper = create_dom('div', 'slider-wrapper', parts)
    this.container.append(
      create_dom('div', { class: 'tamber-controller slider-controller', tabindex: -1 }, [
        this.left_text_ele,
        wrapper,
        this.right_text_ele,
      ]),
    )
    this.bind_drag(wrapper, (event) => this.update_slider_and_field_value(event.clientX))
  }

  override show(field: FieldNumber, { left_text = '', right_text = '' }: ControllerOption): void {
    const block = this.find_block(field)
    const range = field.max_ - field.min_
    if (!block || !Number.isFinite(range) || range <= 0) return
    this.owner = field
    this.min = field.min_
    this.max = field.max_
    this.left_text_ele.textContent = left_text
    this.right_text_ele.textContent = right_text
    const colour = block.get_colour()
    this.slider_handle.style.background = String(colour)
    this.slider_track.style.background = fade(colour, 0.6)
    this.slider_rail.style.background = fade(colour, 0.2)
    this.show_value(Number(field.get_value()))
    this.position()
  }
  override show_value(value: number): void {
    this.set_slider_value(this.field_to_slider_value(value))
  }
  field_to_slider_value(value: number): number {
    const { min, max } = this
    return Math.round(((clamp(value, min, max) - min) / (max - min)) * SLIDER_WIDTH)
  }
  update_slider_and_field_value(x: number): void {
    const { left } = this.slider_rail.getBoundingClientRect()
    const place = clamp((x - left) / this.get_scale(), 0, SLIDER_WIDTH)
    this.set_slider_value(place)
    this.give_value(Math.round((place / SLIDER_WIDTH) * (this.max - this.min)) + this.min)
  }
  set_slider_value(place: number): void {
    this.slider_handle.style.left = `${place}px`
    this.slider_track.style.width = `${place}px`
  }
}
