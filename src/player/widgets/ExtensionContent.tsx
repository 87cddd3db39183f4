import { useLayoutEffect, useReducer, type ReactNode } from 'react'

import { getStore } from '#player/core/store.ts'
import type { VisibleWidget } from '#player/runtime/widgetInstances.ts'

interface Props {
  instance: VisibleWidget
}

/**
 * What an extension widget draws. Its code shows what it likes and tells nobody when that is something else, so it
 * draws again after each change of the store, at most once a frame.
 */
export function ExtensionContent({ instance }: Props) {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0)
  // Any later, and the first press could come before it.
  useLayoutEffect(() => {
    let frame = 0
    let hasChanged = false
    const draw = () => {
      frame = hasChanged ? requestAnimationFrame(draw) : 0
      if (hasChanged) drawAgain()
      hasChanged = false
    }
    const stop = getStore().subscribe(() => {
      // Who changes others at each drawing would draw for ever.
      if (drawnInstance === instance) return
      hasChanged = true
      // The first change at once: a field in which one types would lose its cursor.
      if (!frame) draw()
    })
    return () => {
      stop()
      cancelAnimationFrame(frame)
    }
  }, [instance])
  return <>{drawInstance(instance)}</>
}

let drawnInstance: VisibleWidget | undefined

/** While the view draws, not before: a failure of the author's code stays inside the boundary. */
function drawInstance(instance: VisibleWidget): ReactNode {
  drawnInstance = instance
  try {
    return instance.render()
  } finally {
    drawnInstance = undefined
  }
}
