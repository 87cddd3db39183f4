import { subscribeToWidget } from '#player/core/widgetChanges.ts'
import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { Actor } from '#stage/actor/actor.ts'
import type { WidgetRecord } from '#work/records.ts'

import { type PoseAttributes, scaleOf } from './stageModel.ts'

/** Carries something of a record to the stage. It runs again when the value that it reads has changed. */
export interface StageUpdate {
  reads: (widget: WidgetRecord) => unknown
  apply: (widget: WidgetRecord, actor: Actor) => void
  /** Setting this field counts even if it has that value already: fades change the stage alone. */
  field?: keyof WidgetRecord
}

/**
 * Shows the record as it is now, and all its changes for as long as the actor lives. Past the page's
 * drawing: a hundred actors may move at every frame.
 */
export function followRecord(actor: Actor, updates: readonly StageUpdate[]): void {
  const applied = new Map<StageUpdate, unknown>()
  const update = (changes: Partial<WidgetRecord> = {}) => {
    const widget = getWidgetRecord(actor.id)
    if (!widget) return
    for (const one of updates) {
      const value = one.reads(widget)
      const isSet = one.field !== undefined && one.field in changes
      if (applied.has(one) && applied.get(one) === value && !isSet) continue
      applied.set(one, value)
      one.apply(widget, actor)
    }
  }
  update()
  actor.add_listener('destroy', subscribeToWidget(actor.id, update))
}

/** Of actors and brushes alike. */
export const poseUpdates: readonly StageUpdate[] = [
  // The record has whole numbers: an actor that rounds to them stays exactly where it is.
  {
    reads: ({ position }) => position.x,
    apply: ({ position: { x } }, actor) => {
      if (Math.round(actor.get_position().x) !== x) actor.set_position_x(x)
    },
  },
  {
    reads: ({ position }) => position.y,
    apply: ({ position: { y } }, actor) => {
      if (Math.round(actor.get_position().y) !== y) actor.set_position_y(y)
    },
  },
  {
    reads: ({ attributes }) => (attributes as PoseAttributes).scaleAndLock,
    apply({ attributes }, actor) {
      const { x, y } = scaleOf(attributes)
      actor.set_scale(x, y)
    },
  },
  {
    reads: ({ attributes }) => (attributes as PoseAttributes).rotation,
    apply: ({ attributes }, actor) =>
      actor.set_rotation((attributes as PoseAttributes).rotation ?? 0),
  },
  {
    field: 'visible',
    reads: ({ visible }) => visible,
    apply: ({ visible }, actor) => actor.set_visible(visible),
  },
]
