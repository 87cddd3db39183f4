// What actors say and think. A canvas that is drawn again has a new stage without any bubbles.
import type { ActorDialogType } from '#stage/stageTypes.ts'

import { getStage } from '../stages/stages.ts'

interface Bubble {
  text: unknown
  kind: ActorDialogType
}

/** Those that nothing but the program takes away. */
const lastingBubbles = new Map<string, Bubble>()

export const bubblesAround = (id: string) => getStage(id)?.components.get_actor_dialog_manager()

export function showBubble(id: string, bubble: Bubble, { isLasting }: { isLasting: boolean }) {
  if (isLasting) lastingBubbles.set(id, bubble)
  else lastingBubbles.delete(id)
  bubblesAround(id)?.load_actor_dialog(id, bubble.text, bubble.kind)
}

export function showLastingBubble(id: string): void {
  const bubble = lastingBubbles.get(id)
  if (bubble) showBubble(id, bubble, { isLasting: true })
}

export function removeBubble(id: string): void {
  lastingBubbles.delete(id)
  bubblesAround(id)?.destroy_actor_dialog(id)
}
