import type { RumpleStage } from '#stage/components/rumpleStage.ts'
import type { TweenVars } from '#stage/stageAnimation.ts'

import { whileUsing } from '../stages/stages.ts'

/** Done when the actor has got there. Gives nothing, and moves nothing, where the stage lacks it. */
export function tweenActor(
  stage: RumpleStage,
  id: string,
  tween_vars: TweenVars,
): Promise<void> | undefined {
  const tween = stage.stage_animation.compose_tween(id, { variation_type: 'to', tween_vars })
  return tween && whileUsing(stage, tween)
}
