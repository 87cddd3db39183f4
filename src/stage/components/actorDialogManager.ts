/*
 * Keeps a map from actor ids to speech bubbles, and makes a bubble on the first text for an actor.
 * Later texts reuse it, even when the type changes between saying and thinking. Each entry carries
 * its own removal function, which serves explicit calls and the actor's destruction alike.
 */
import type { StageApp } from '#stage/stageApp.ts'
import type { StageData } from '#stage/stageData.ts'
import { StageError } from '#stage/stageResult.ts'
import type { ActorDialogType } from '#stage/stageTypes.ts'

import { ActorBubbleDialog } from './actorBubbleDialog.ts'

/** What the actors of one stage say and think: one bubble each, at most. */
export class ActorDialogManager {
  readonly #app: StageApp
  readonly #data: StageData
  /** What takes each actor's bubble away. */
  readonly #bubbles = new Map<string, { bubble: ActorBubbleDialog; remove: () => void }>()

  constructor(app: StageApp, data: StageData) {
    this.#app = app
    this.#data = data
  }

  /** Shows the text in the actor's bubble, which is made when there is none. */
  load_actor_dialog(
    actor_id: string,
    text: unknown,
    type: ActorDialogType,
  ): StageError | undefined {
    const actor = this.#data.get_internal_actor(actor_id)
    if (!actor) return new StageError(`Actor ${actor_id} has not been found`)
    let shown = this.#bubbles.get(actor_id)
    if (!shown) {
      const bubble = new ActorBubbleDialog(actor, type, this.#app.get_app_view_size())
      // Takes its own listener off as well. Left on, it would fire for an earlier bubble and
      // delete the map entry of a later one, since it deletes by actor id.
      const remove = () => {
        this.#bubbles.delete(actor_id)
        actor.remove_listener('destroy', remove)
        bubble.destroy()
      }
      actor.add_listener('destroy', remove)
      shown = { bubble, remove }
      this.#bubbles.set(actor_id, shown)
    }
    // A new bubble needs this call too: its constructor receives no text.
    shown.bubble.update(text, type)
    return undefined
  }

  destroy_actor_dialog(actor_id: string): StageError | undefined {
    const shown = this.#bubbles.get(actor_id)
    if (!shown) return new StageError(`Actor dialog ${actor_id} has not been found`)
    shown.remove()
    return undefined
  }

  destroy_all_actor_dialogs(): void {
    // Walks a copy, as each removal deletes an entry from the map.
    for (const { remove } of [...this.#bubbles.values()]) remove()
  }

  destroy(): void {
    this.destroy_all_actor_dialogs()
  }
}
