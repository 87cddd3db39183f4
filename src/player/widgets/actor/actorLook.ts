// How actors look, their costumes apart. Scales and opacities are in percent.
import { clampNumber, roundHalfUp } from '#base/numbers.ts'
import { checkNumber, checkRange } from '#player/runtime/argumentChecks.ts'
import {
  getWidgetAttributes,
  getWidgetRecord,
  updateWidgetAttributes,
  updateWidgetOpacity,
  updateWidgetVisible,
} from '#player/runtime/widgetAccess.ts'
import { MAX_OPACITY, MIN_OPACITY } from '#work/widgetTypes.ts'

import { scaleOf } from '../stages/stageModel.ts'
import { getActor, getStage } from '../stages/stages.ts'
import type { ActorAttributes } from './actorModel.ts'
import { getActorRotation } from './actorMotion.ts'
import { getActorStyleIndex } from './actorStyles.ts'
import { tweenActor } from './actorTween.ts'

/**
 * Factors, not percent: 0.01 stands for 1 percent, and 100 for 10000 percent.
 */
const MIN_SCALE = 0.01
const MAX_SCALE = 100

export const setActorVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)

/** On the stage alone, as the other fade: the record keeps visibility and opacity. */
export async function setActorFadeIn(id: string, seconds: unknown): Promise<void> {
  const stage = getStage(id)
  const actor = getActor(id)
  if (!stage || !actor || !checkNumber(id, seconds, '时间')) return
  actor.set_visible(true)
  // Set before the tween is composed, so that the fade begins from nothing whatever alpha the
  // actor had.
  actor.set_alpha(0)
  // Ends at full alpha, whatever opacity the record holds. Without a tween nothing would raise the
  // alpha again, so it is then set to 1 at once.
  const fade = tweenActor(stage, id, { alpha: 1, duration: seconds })
  if (fade) await fade
  else actor.set_alpha(1)
}

/** The actor ends transparent, not hidden. */
export async function setActorFadeOut(id: string, seconds: unknown): Promise<void> {
  const stage = getStage(id)
  if (!stage || !checkNumber(id, seconds, '时间')) return
  // Where the stage lacks the actor, tweenActor gives undefined, and awaiting that ends without a
  // fade.
  await tweenActor(stage, id, { alpha: 0, duration: seconds })
}

/**
 * A record without an opacity counts as MAX_OPACITY. The range check sees the raw sum and the
 * record gets the clamped one: with a maximum of 100, 80 raised by 30 is checked as 110 and stored
 * as 100.
 */
export function changeActorOpacity(id: string, value: unknown, sign: number): void {
  const widget = getWidgetRecord(id)
  if (!widget || !checkNumber(id, value, '不透明度')) return
  const opacity = (widget.opacity ?? MAX_OPACITY) + value * sign
  checkRange(id, opacity, { min: MIN_OPACITY, max: MAX_OPACITY }, 'opacityOutOfRange')
  updateWidgetOpacity(id, clampNumber(opacity, MIN_OPACITY, MAX_OPACITY))
}

export function setActorScale(id: string, percent: unknown): void {
  if (!attributesOf(id) || !checkNumber(id, percent, '比例大小')) return
  setScale(id, { x: percent / 100, y: percent / 100 })
}

/**
 * Starts from the x factor alone and writes the result to both axes: if scaleOf gives x 0.8 and y
 * 0.5, a change by 20 makes both 1.
 */
export function changeActorScale(id: string, percent: unknown, sign: number): void {
  const attributes = attributesOf(id)
  if (!attributes || !checkNumber(id, percent, '比例大小')) return
  const scale = scaleOf(attributes).x + (percent / 100) * sign
  setScale(id, { x: scale, y: scale })
}

/** The section is "scale_x" or "scale_y"; anything else stands for both. */
export function setActorScaleWithSection(id: string, section: string, percent: unknown): void {
  // The callback ignores the present factor, so the new one replaces it.
  changeSections(id, section, percent, (_, change) => change)
}

export function changeActorScaleWithSection(
  id: string,
  section: string,
  percent: unknown,
  sign: number,
): void {
  // Percent has become a factor by the time the callback gets it: 1.5 changed by 25 with sign -1
  // gives 1.25.
  changeSections(id, section, percent, (present, change) => present + change * sign)
}

/**
 * An axis that the record lacks counts as 1. Any section but "scale_y" reads x, so a caller who
 * means both gets the x value; a factor of 0.5 comes back as 50.
 */
export function getActorScaleWithSection(id: string, section: string): number | undefined {
  const attributes = attributesOf(id)
  if (!attributes) return undefined
  const { x, y } = { x: 1, y: 1, ...attributes.scaleAndLock }
  return roundHalfUp(100 * (section === 'scale_y' ? y : x))
}

export function getActorProperty(id: string, property: string): number | undefined {
  const attributes = attributesOf(id)
  if (!attributes) return undefined
  switch (property) {
    // In floating point 100 * 0.55 is 55.00000000000001; cutting it to nine decimals and reading
    // it as a number again gives 55.
    case 'scale':
      // Without the noise of the multiplication: a program may compare it with 55.
      return Number((100 * scaleOf(attributes).x).toFixed(9))
    case 'degree':
      return getActorRotation(id)
    case 'style':
      return getActorStyleIndex(id)
    default:
      console.error('getActorProperty property error', property)
      return undefined
  }
}

/** Mirrors the actor, and never turns it back. */
export function setActorFlipped(id: string, direction: string): void {
  const attributes = attributesOf(id)
  if (!attributes) return
  const flipped = attributes.flipped ?? { horizontal: false, vertical: false }
  // The spread keeps the other axis: an actor that is mirrored vertically stays so when it is
  // mirrored horizontally.
  updateWidgetAttributes<ActorAttributes>(id, {
    flipped: { ...flipped, [sideOf(direction)]: true },
  })
}

export const checkIfActorFlipped = (id: string, direction: string): boolean =>
  attributesOf(id)?.flipped?.[sideOf(direction)] ?? false

/** On the stage alone. */
export function moveActorZIndex(id: string, where: string): void {
  const actor = getActor(id)
  if (!actor) return
  const place = actor.get_z_index()
  const places = new Map([
    ['up', place + 1],
    ['down', place - 1],
    ['top', 999999],
  ])
  // From 4, "up" gives 5 and "down" gives 3; the other actors are not renumbered. A word that is
  // not in the map gives 0.
  actor.set_z_index(places.get(where) ?? 0)
}

const attributesOf = (id: string): ActorAttributes | undefined => getWidgetAttributes(id)

/**
 * Any word but "horizontal" counts as vertical; none is rejected.
 */
const sideOf = (direction: string) => (direction === 'horizontal' ? 'horizontal' : 'vertical')

/**
 * Builds a whole new scaleAndLock value, so callers have to pass both axes, even the one they
 * leave as it was. The ratio becomes false each time.
 */
const setScale = (id: string, scale: { x: number; y: number }) =>
  updateWidgetAttributes<ActorAttributes>(id, { scaleAndLock: { ...scale, ratio: false } })

/** An odd scale is told, and shown all the same. */
function changeSections(
  id: string,
  section: string,
  percent: unknown,
  change: (present: number, change: number) => number,
): void {
  const attributes = attributesOf(id)
  if (!attributes || !checkNumber(id, percent, '比例大小')) return
  const { x, y } = { x: 1, y: 1, ...attributes.scaleAndLock }
  // When both axes are meant, the change starts from x and the old y is lost: x 1 and y 2, raised
  // by 50, both become 1.5.
  const changed = change(section === 'scale_y' ? y : x, percent / 100)
  checkRange(id, changed, { min: MIN_SCALE, max: MAX_SCALE }, 'scaleOutOfRange')
  // A named section leaves the other axis alone. Any other section fails both tests, so both axes
  // get the changed factor.
  setScale(id, {
    x: section === 'scale_y' ? x : changed,
    y: section === 'scale_x' ? y : changed,
  })
}
