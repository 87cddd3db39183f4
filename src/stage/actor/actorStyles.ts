import { Texture } from 'pixi.js'

import { deepCopy } from '#base/deepValues.ts'

import type { Point } from '../geometry.ts'
import { StageError } from '../stageResult.ts'
import type { Actor } from './actor.ts'

/** A costume. The pivot is measured in texture pixels from the picture's middle, y down. */
export interface ActorStyle {
  style_id: string
  texture_id: string
  pivot: Point
}

/** An actor that wears a style of that id keeps the old one until it is dressed again. */
export function addStyle(actor: Actor, style: ActorStyle): void {
  actor.styles.set(style.style_id, deepCopy(style))
}

export function setCurrentStyle(actor: Actor, style_id: string): StageError | undefined {
  const style = actor.styles.get(style_id)
  if (!style) return missingStyle(style_id)
  const texture = actor.data.get_texture(style.texture_id)
  if (!texture) return new StageError(`Cannot find texture ${style.texture_id}`)
  actor.current_style = style
  actor.set_pixi_texture(texture)
  actor.set_pixi_pivot(style.pivot.x, style.pivot.y)
  return undefined
}

export function updateTextureOfStyle(
  actor: Actor,
  style_id: string,
  texture_id: string,
): StageError | undefined {
  const style = actor.styles.get(style_id)
  if (!style) return missingStyle(style_id)
  const texture = actor.data.get_texture(texture_id)
  if (!texture) return new StageError(`Cannot find texture ${texture_id}`)
  style.texture_id = texture_id
  if (actor.current_style?.style_id === style_id) actor.set_pixi_texture(texture)
  return undefined
}

export function updatePivotOfStyle(
  actor: Actor,
  style_id: string,
  pivot: Point,
): StageError | undefined {
  const style = actor.styles.get(style_id)
  if (!style) return missingStyle(style_id)
  style.pivot = { ...pivot }
  if (actor.current_style?.style_id === style_id) actor.set_pixi_pivot(pivot.x, pivot.y)
  return undefined
}

export function removeStyle(actor: Actor, style_id: string): void {
  if (actor.current_style?.style_id === style_id) {
    actor.current_style = undefined
    actor.set_pixi_texture(Texture.EMPTY)
    actor.set_pixi_pivot(0, 0)
  }
  actor.styles.delete(style_id)
}

const missingStyle = (style_id: string) =>
  new StageError(`Cannot find style ${style_id}, You should add style first`)
