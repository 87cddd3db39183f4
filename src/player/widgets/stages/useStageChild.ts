import { useLayoutEffect } from 'react'

import { reportFailure } from '#base/reportFailure.ts'

/** Shows an actor on its canvas's stage, and tells the canvas when that is over, well or badly. */
export function useStageChild(
  id: string,
  show: (id: string) => Promise<void> | void,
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
    }
  }, [id, show, onload])
}
