import { checkNumber } from '#player/runtime/attributeOperations.ts'
import { AsyncScheduler } from '#player/runtime/scheduler.ts'
import type { ActorDialogType } from '#stage/stageTypes.ts'

import { getStage } from '../canvas/stages.ts'

const MAX_TEXT_LENGTH = 90

/** The empty text takes the actor's bubble away, and so does the end of the time. */
export function showActorDialog(
  id: string,
  text: unknown,
  kind: ActorDialogType,
  seconds: unknown,
): void {
  const dialogs = getStage(id)?.components.get_actor_dialog_manager()
  if (!dialogs) return
  if (text === '') return void dialogs.destroy_actor_dialog(id)
  if (!checkNumber(id, seconds, '时间')) return
  const isLong = typeof text === 'string' && text.length > MAX_TEXT_LENGTH
  dialogs.load_actor_dialog(id, isLong ? `${text.slice(0, MAX_TEXT_LENGTH)}...` : text, kind)
  if (seconds === Infinity) return
  // Whatever the actor says by then goes, too: works count on it.
  void AsyncScheduler.sleep(seconds * 1000).then(() => dialogs.destroy_actor_dialog(id))
}

export const showActorTalkDialog = (id: string, text: unknown, seconds: unknown = Infinity): void =>
  showActorDialog(id, text, 'saying', seconds)

export const showActorThinkDialog = (
  id: string,
  text: unknown,
  seconds: unknown = Infinity,
): void => showActorDialog(id, text, 'thinking', seconds)
