import { getPackagedWidget } from '#player/core/store.ts'
import { resolveImageUrl } from '#player/runtime/resources.ts'
import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { Actor } from '#stage/actor/actor.ts'
import type { Stage } from '#stage/stage.ts'
import type { WidgetRecord } from '#work/records.ts'
import { MAX_OPACITY } from '#work/widgetTypes.ts'

import { followRecord, poseUpdates, type StageUpdate } from '../stages/followRecord.ts'
import { scaleOf } from '../stages/stageModel.ts'
import { getStage } from '../stages/stages.ts'
import { showLastingBubble } from './actorBubbles.ts'
import type { ActorAttributes, ActorStyle } from './actorModel.ts'
import { DEFAULT_ACTOR_STYLE } from './defaultActorStyle.ts'

/** Puts the actor onto the stage of its canvas. Done when it stands there, or when it can't. */
export async function showActor(id: string): Promise<void> {
  const stage = getStage(id)
  if (!stage) return console.error('ActorWidget get Stage error')
  const widget = getWidgetRecord(id)
  if (!widget?.parentId) return
  const attributes: ActorAttributes = widget.attributes
  const loaded = stage.actors.load_actor({
    actor_id: id,
    parent_scene_id: widget.parentId,
    position: widget.position,
    scale: scaleOf(attributes),
    rotation: attributes.rotation,
  })
  if (loaded.is_error(loaded.value)) return console.error('load_actor error', loaded.value)
  const actor = loaded.value
  const styles = (attributes.actionList ?? []).flatMap(({ styleList }) => styleList)
  await Promise.all(
    [...styles.map(withAddress), DEFAULT_ACTOR_STYLE].map((style) =>
      addActorStyle(stage, actor, style),
    ),
  )
  // The canvas was left meanwhile.
  if (actor.sprite.destroyed) return
  actor.set_current_style(attributes.selectedStyleId || DEFAULT_ACTOR_STYLE.id)
  actor.set_draggable(false)
  placePivot(actor, getPackagedWidget(id) ?? widget)
  followRecord(actor, updates)
  showLastingBubble(id)
}

export function destroyActor(stage: Stage, id: string): void {
  stage.actors.destroy_actor(id)
  stage.render()
}

/** A picture that can't be loaded leaves its style bare until there is a network again, and the others as they are. */
async function addActorStyle(stage: Stage, actor: Actor, style: ActorStyle): Promise<void> {
  const { id, source } = style
  try {
    if (source) await stage.textures.load_texture(id, source)
  } catch (failure) {
    console.error('load_texture error', id, failure)
    const tryAgain = async () => {
      if (actor.sprite.destroyed) return
      await addActorStyle(stage, actor, style)
      const { selectedStyleId }: ActorAttributes = getWidgetRecord(actor.id)?.attributes ?? {}
      if (selectedStyleId === id && !actor.sprite.destroyed) actor.set_current_style(id)
    }
    window.addEventListener('online', tryAgain, { once: true })
  }
  actor.add_style({ style_id: id, texture_id: id, pivot: { x: 0, y: 0 } })
}

const withAddress = ({ id, source }: ActorStyle): ActorStyle => ({
  id,
  source: resolveImageUrl(source) ?? '',
})

/**
 * The editor tells how far the picture's middle lies from the position. That fits the actor as it was
 * packaged: so it takes that pose for a moment, and then the one of its record.
 */
function placePivot(actor: Actor, { position, attributes }: WidgetRecord): void {
  const { pivotToCenter = {}, rotation = 0, flipped }: ActorAttributes = attributes
  const { x, y } = scaleOf(attributes)
  actor.set_position(position.x + (pivotToCenter.x ?? 0), position.y + (pivotToCenter.y ?? 0))
  flip(actor, flipped)
  actor.set_rotation(rotation)
  // No point can be found in a picture without size.
  actor.set_scale(x > 0 ? x : 1, y > 0 ? y : 1)
  actor.set_pivot_by_stage_point(position.x, position.y)
}

function flip(actor: Actor, flipped: ActorAttributes['flipped']): void {
  if (!flipped) return
  if (flipped.horizontal !== actor.get_horizontal_flipped()) actor.set_flipped('horizontal')
  if (flipped.vertical !== actor.get_vertical_flipped()) actor.set_flipped('vertical')
}

const updates: readonly StageUpdate[] = [
  ...poseUpdates,
  {
    reads: ({ attributes }) => (attributes as ActorAttributes).selectedStyleId,
    apply({ attributes }, actor) {
      const { selectedStyleId }: ActorAttributes = attributes
      if (selectedStyleId) actor.set_current_style(selectedStyleId)
    },
  },
  {
    field: 'opacity',
    reads: ({ opacity }) => opacity,
    apply: ({ opacity = MAX_OPACITY }, actor) => actor.set_alpha(opacity / MAX_OPACITY),
  },
  {
    reads: ({ attributes }) => (attributes as ActorAttributes).flipped,
    apply: ({ attributes }, actor) => flip(actor, (attributes as ActorAttributes).flipped),
  },
]
