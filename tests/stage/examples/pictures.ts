import type { Actor } from '#stage/actor/actor.ts'
import type { Stage } from '#stage/stage.ts'
import type { StageEvents } from '#stage/stageEvents.ts'

import { valueOf } from '../valueOf.ts'

type Paint = (context: CanvasRenderingContext2D) => void

export function paint(width: number, height: number, draw: Paint): HTMLCanvasElement {
  const canvas = document.createElement('canvas')
  canvas.width = width
  canvas.height = height
  draw(canvas.getContext('2d')!)
  return canvas
}

export const face = (colour: string) =>
  paint(60, 60, (context) => {
    disc(context, 30, 30, 29, colour)
    disc(context, 21, 24, 5, '#fff')
    disc(context, 41, 24, 5, '#fff')
    disc(context, 23, 25, 2.5, '#333')
    disc(context, 43, 25, 2.5, '#333')
    context.strokeStyle = '#333'
    context.lineWidth = 3
    context.lineCap = 'round'
    context.beginPath()
    context.arc(32, 32, 13, 0.3, Math.PI - 0.5)
    context.stroke()
  })

export const ring = (colour: string) =>
  paint(80, 80, (context) => {
    context.strokeStyle = colour
    context.lineWidth = 14
    context.beginPath()
    context.arc(40, 40, 32, 0, 2 * Math.PI)
    context.stroke()
  })

export function disc(
  context: CanvasRenderingContext2D,
  x: number,
  y: number,
  radius: number,
  colour: string,
): void {
  context.fillStyle = colour
  context.beginPath()
  context.arc(x, y, radius, 0, 2 * Math.PI)
  context.fill()
}

/** An actor in the stage's current scene that wears the picture. */
export async function cast(
  stage: Stage,
  actor_id: string,
  picture: HTMLCanvasElement,
  [x, y]: [x: number, y: number],
): Promise<Actor> {
  const texture_id = `${stage.app.name}_${actor_id}`
  await stage.textures.load_texture(texture_id, picture)
  const parent_scene_id = stage.scenes.get_current_scene() ?? ''
  const actor = valueOf(stage.actors.load_actor({ actor_id, parent_scene_id, position: { x, y } }))
  actor.add_style({ style_id: texture_id, texture_id, pivot: { x: 0, y: 0 } })
  actor.set_current_style(texture_id)
  return actor
}

/** Ends with the stage's current scene: the bus belongs to the whole page. */
export function listen(stage: Stage, ...listener: Parameters<StageEvents['add_listener']>): void {
  const scene = stage.data.get_internal_scene(stage.scenes.get_current_scene() ?? '')
  stage.events.add_listener(...listener)
  scene?.add_listener('destroy', () => stage.events.remove_listener(...listener))
}

export function openScene(stage: Stage): void {
  stage.scenes.load_scene('SCENE')
  stage.scenes.set_current_scene('SCENE')
}
