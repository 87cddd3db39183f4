// What a brush is on its canvas's stage: an actor whose picture is a cursor, and whose pen draws.
import type { Actor } from '#stage/actor/actor.ts'
import type { Point } from '#stage/geometry.ts'
import type { Stage } from '#stage/stage.ts'

import { type BrushCursor, drawBrushCursor } from './brushCursor.ts'

export function loadBrush(
  stage: Stage,
  id: string,
  position: Point,
  { isLocked }: { isLocked: boolean },
): Actor | undefined {
  const parent_scene_id = stage.scenes.get_current_scene()
  if (parent_scene_id === undefined) {
    console.error('Get current scene id error')
    return undefined
  }
  const loaded = stage.actors.load_actor({ actor_id: id, parent_scene_id, position })
  if (loaded.is_error(loaded.value)) {
    console.error('loadBrush load_actor error', loaded.value)
    return undefined
  }
  loaded.value.set_draggable(!isLocked)
  stage.render()
  return loaded.value
}

let cursorCount = 0

/** The pictures of the present cursors by brush, also of those that earlier stages showed. */
const cursors = new Map<string, string>()

export async function updateBrushStyle(
  stage: Stage,
  id: string,
  cursor: BrushCursor,
): Promise<void> {
  const picture = drawBrushCursor(cursor)
  const actor = stage.data.get_internal_actor(id)
  if (!picture || !actor) return console.error('updateBrushStyle get_actor error', id)
  const texture_id = `${id}_${(cursorCount += 1)}`
  await stage.textures.load_texture(texture_id, picture)
  actor.add_style({ style_id: id, texture_id, pivot: { x: 0, y: 0 } })
  actor.set_current_style(id)
  dropCursor(stage, id)
  cursors.set(id, texture_id)
  stage.render()
}

/** The colour's digits, with or without "#". */
export function setBrushPenColor(stage: Stage, id: string, colour: string): void {
  stage.data.get_internal_actor(id)?.get_brush().set_color(colour.replace('#', ''))
  stage.render()
}

export function setBrushPenSize(stage: Stage, id: string, size: number): void {
  stage.data.get_internal_actor(id)?.get_brush().set_size(size)
  stage.render()
}

export function destroyBrush(stage: Stage, id: string): void {
  stage.actors.destroy_actor(id)
  dropCursor(stage, id)
  stage.render()
}

function dropCursor(stage: Stage, id: string): void {
  const texture_id = cursors.get(id)
  if (texture_id) stage.textures.destroy_texture(texture_id)
  cursors.delete(id)
}
