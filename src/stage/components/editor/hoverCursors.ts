// What shows at the pointer while it is over the transform box, and what lies beneath it there.
import { EventBoundary, type FederatedPointerEvent } from 'pixi.js'

import type { Actor } from '#stage/actor/actor.ts'
import type { Point } from '#stage/geometry.ts'
import { is_actor, ownerOf } from '#stage/nodeOwners.ts'

import type { StageEditor } from './stageEditor.ts'

export type CursorName = 'cursor_scale' | 'cursor_rotate'

/** The handles have no other cursor than these pictures. */
export function showHandleCursor(editor: StageEditor, event: FederatedPointerEvent): void {
  const { cursor_scale, cursor_rotate } = editor
  const isOverScale = event.target === editor.scale_btn
  const isOverRotate = event.target === editor.rotate_btn
  const isShown = cursor_scale.visible || cursor_rotate.visible
  if (!isOverScale && !isOverRotate && !isShown) return
  cursor_scale.visible = isOverScale
  cursor_rotate.visible = isOverRotate
  const pointer = pointerOnBox(editor, event)
  cursor_scale.position.copyFrom(pointer)
  cursor_rotate.position.copyFrom(pointer)
  editor.app.render()
}

/** After the step of a drag, which may have turned the box. */
export function moveDragCursor(
  editor: StageEditor,
  cursor: CursorName,
  event: FederatedPointerEvent,
): void {
  const pointer = pointerOnBox(editor, event)
  editor[cursor].position.copyFrom(pointer)
  editor.update_value_bar(pointer)
  editor.app.render()
}

export function setSystemCursorVisible(editor: StageEditor, visible: boolean): void {
  const cursor = visible ? 'default' : 'none'
  editor.app.get_app().stage.cursor = cursor
  editor.set_box_cursor(visible ? 'move' : 'none')
  // Scenes and actors have cursors of their own: while a handle is dragged, the box covers them.
  editor.editor.cursor = cursor
  editor.editor.hitArea = visible ? null : { contains: () => true }
}

/** Tells when the pointer is over another actor than before. */
export function hoverActor(editor: StageEditor, actor: Actor | undefined): void {
  const id = actor === editor.target ? undefined : actor?.id
  const before = editor.mouseover_target_id
  if (id === before) return
  editor.mouseover_target_id = id
  if (before) editor.events.fire('actor:mouseout', { target_id: before })
  if (id) editor.events.fire('actor:mouseover', { target_id: id })
}

export function actorUnder(editor: StageEditor, event: FederatedPointerEvent): Actor | undefined {
  const owner = ownerUnder(editor, event)
  return is_actor(owner) ? owner : undefined
}

/** The topmost of what the scenes show there. */
export function ownerUnder({ app }: StageEditor, { global }: FederatedPointerEvent) {
  return ownerOf(new EventBoundary(app.get_scene_container()).hitTest(global.x, global.y))
}

export const pointerOnBox = (editor: StageEditor, { global }: FederatedPointerEvent): Point =>
  editor.hover_container.toLocal(global)
