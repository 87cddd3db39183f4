import { checkNumber } from '#player/runtime/argumentChecks.ts'
import { AsyncScheduler } from '#player/runtime/scheduler.ts'
import type { ActorDialogType } from '#stage/stageTypes.ts'

import { bubblesAround, removeBubble, showBubble } from './actorBubbles.ts'

const MAX_TEXT_LENGTH = 90

/** The empty text takes the actor's bubble away, and so does the end of the time. */
export function showActorDialog(
  id: string,
  text: unknown,
  kind: ActorDialogType,
  seconds: unknown,
): void {
  if (!bubblesAround(id)) return
  if (text === '') return removeBubble(id)
  if (!checkNumber(id, seconds, '时间')) return
  const isLong = typeof text === 'string' && text.length > MAX_TEXT_LENGTH
  const shown = isLong ? `${text.slice(0, MAX_TEXT_LENGTH)}...` : text
  showBubble(id, { text: shown, kind }, { isLasting: seconds === Infinity })
  if (seconds === Infinity) return
  // Whatever the actor says by then goes, too: works count on it.
  void AsyncScheduler.sleep(seconds * 1000).then(() => removeBubble(id))
}

export const showActorTalkDialog = (id: string, text: unknown, seconds: unknown = Infinity): void =>
  showActorDialog(id, text, 'saying', seconds)

export const showActorThinkDialog = (
  id: string,
  text: unknown,
  seconds: unknown = Infinity,
): void => showActorDialog(id, text, 'thinking', seconds)
