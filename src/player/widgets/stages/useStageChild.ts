import { useLayoutEffect } from 'react'

import { reportFailure } from '#base/reportFailure.ts'
import { getParentWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { Stage } from '#stage/stage.ts'

import { deleteStage, getStage } from './stages.ts'

interface StageChild {
  show: (id: string) => Promise<void> | void
  destroy: (stage: Stage, id: string) => void
}

/** Shows an actor on its canvas's stage, and tells the canvas when that is over, well or badly. */
export function useStageChild(
  id: string,
  { show, destroy }: StageChild,
  onload: ((id: string) => void) | undefined,
): void {
  useLayoutEffect(() => {
    let isGone = false
    const load = async () => {
      try {
        await show(id)
      } catch (failure) {
        reportFailure(failure)
      }
      if (!isGone) onload?.(id)
    }
    void load()
    return () => {
      isGone = true
      // Programs go on with the actors of a canvas that was left, but not with those that an editor has deleted.
      const stage = getStage(id)
      if (!stage || getParentWidgetRecord(id)?.widgetIds?.includes(id)) return
      destroy(stage, id)
      deleteStage(id)
    }
  }, [id, show, destroy, onload])
}
