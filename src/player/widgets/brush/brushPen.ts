// The pen of a brush: whether it is down, its colours and its size.
import { clampNumber, roundHalfUp, roundUp } from '#base/numbers.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { checkNumber } from '#player/runtime/argumentChecks.ts'
import { getColorHex, getColorHsva, hexToHsva } from '#player/runtime/operations/colours.ts'
import { getParentWidgetRecord, updateWidgetAttributes } from '#player/runtime/widgetAccess.ts'
import type { Brush } from '#stage/actor/brush.ts'
import { rad_to_deg } from '#stage/geometry.ts'

import { getActor } from '../stages/stages.ts'
import { MAX_PEN_SIZE, MIN_PEN_SIZE } from './brushModel.ts'
import type { BrushAttributes } from './brushModel.ts'

export function setBrushPenDown(id: string): void {
  penOf(id)?.set_pen_down()
  updateWidgetAttributes<BrushAttributes>(id, { isPenDown: true })
}

export function setBrushPenUp(id: string): void {
  penOf(id)?.set_pen_up()
  updateWidgetAttributes<BrushAttributes>(id, { isPenDown: false })
}

export function setBrushColor(id: string, colour: unknown): void {
  const hex = readColour(id, colour)
  if (hex) useColour(id, hex)
}

/** For the shapes of setBrushFillPath. */
export function setBrushFillColor(id: string, colour: unknown): void {
  const hex = readColour(id, colour)
  if (hex) penOf(id)?.set_fill_color(hex.slice(1))
}

/** From "start" on the brush's way is the outline of a shape; anything else fills that shape. */
export function setBrushFillPath(id: string, which: string): void {
  if (which === 'start') penOf(id)?.set_fill_start()
  else penOf(id)?.draw_fill_pattern()
}

export function getBrushColor(id: string): string {
  const digits = penOf(id)?.get_color()
  if (digits) return getColorHex(`#${digits}`)
  console.error('getBrushColor error', digits)
  return ''
}

export function setBrushPenSize(id: string, size: unknown): void {
  if (checkNumber(id, size, '粗细')) useSize(id, size)
}

export function changeBrushPenSize(id: string, sign: number, value: unknown): void {
  const pen = penOf(id)
  if (checkNumber(id, value, '粗细') && pen) useSize(id, pen.get_size() + sign * value)
}

export const getBrushPenSize = (id: string): number | undefined => penOf(id)?.get_size()

/** "alpha" is how transparent the pen is, in percent; the others are parts of its colour. */
export function setBrushColorProperty(id: string, property: string, value: unknown): void {
  changeColour(id, 'setBrushColorProperty', property, value, (_, given) => given)
}

export function changeBrushColorProperty(
  id: string,
  property: string,
  sign: number,
  value: unknown,
): void {
  changeColour(
    id,
    'changeBrushColorProperty',
    property,
    value,
    (present, given) => present + given * sign,
  )
}

export function getBrushColorProperty(id: string, property: string): number | undefined {
  const pen = penOf(id)
  if (!pen) return undefined
  if (property === 'alpha') return roundUp(transparencyOf(pen))
  const part = COLOUR_PARTS.indexOf(property)
  if (part >= 0) return roundHalfUp(hexToHsva(getBrushColor(id))[part] ?? 0)
  console.error('getBrushColorProperty error property', property)
  return undefined
}

/** Of the brush on the stage, in whole degrees. */
export function getBrushRotation(id: string): number | undefined {
  const actor = getActor(id)
  return actor && roundHalfUp(rad_to_deg(actor.get_rotation()))
}

export function changeBrushZIndex(id: string, where: string): void {
  const actor = getActor(id)
  const canvas = getParentWidgetRecord(id)
  if (!actor || !canvas) return
  const place = actor.get_z_index()
  const places = new Map([
    ['up', place + 1],
    ['down', place - 1],
    ['top', (canvas.widgetIds ?? []).length - 1],
    ['bottom', 0],
  ])
  actor.set_z_index(places.get(where) ?? place)
}

const penOf = (id: string): Brush | undefined => getActor(id)?.get_brush()

/** Reads it once: a pen may change its colour at every frame. */
function readColour(id: string, colour: unknown): string {
  const hex = getColorHex(colour)
  WidgetValidator.condition(hex, { messageId: 'argNotColor', widgetId: id })
  return hex
}

function useColour(id: string, hex: string): void {
  penOf(id)?.set_color(hex.slice(1))
  updateWidgetAttributes<BrushAttributes>(id, { color: hex })
}

function useSize(id: string, size: number): void {
  const penSize = clampNumber(roundHalfUp(size), MIN_PEN_SIZE, MAX_PEN_SIZE)
  penOf(id)?.set_size(penSize)
  updateWidgetAttributes<BrushAttributes>(id, { penSize })
}

/** In the order of hexToHsva. */
const COLOUR_PARTS = ['hue', 'saturation', 'brightness', 'opacity']

const LABELS = new Map([
  ['hue', '色相'],
  ['saturation', '饱和度'],
  ['brightness', '明度'],
  ['alpha', '透明度'],
])

const transparencyOf = (pen: Brush) => 100 - 100 * pen.get_alpha()

function changeColour(
  id: string,
  operation: string,
  property: string,
  value: unknown,
  change: (present: number, given: number) => number,
): void {
  const pen = penOf(id)
  if (!checkNumber(id, value, LABELS.get(property) ?? '') || !pen) return
  if (property === 'alpha') return pen.set_alpha(1 - change(transparencyOf(pen), value) / 100)
  const part = COLOUR_PARTS.indexOf(property)
  if (part < 0) return console.error(`${operation} error property`, property)
  const parts = hexToHsva(getBrushColor(id)) as [number, number, number, number]
  const changed = roundHalfUp(change(parts[part] ?? 0, value))
  parts[part] = property === 'hue' ? wrapHue(changed) : clampNumber(changed, 0, 100)
  const hex = getColorHsva(...parts)
  if (hex) useColour(id, hex)
}

const wrapHue = (hue: number) => (hue >= 0 && hue <= 360 ? hue : ((hue % 360) + 360) % 360)
