import { memo, useEffect, useLayoutEffect, useReducer } from 'react'

import { getStore } from '#player/core/store.ts'
import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { VisibleWidget } from '#player/runtime/widgetInstances.ts'
import type { WidgetRecord } from '#work/records.ts'

interface Props {
  instance: VisibleWidget
  widget: WidgetRecord
}

/**
 * What an extension widget draws. Its code shows what it likes and tells nobody when that is something else, so it
 * draws again after each change of the store, at most once a frame.
 */
export const ExtensionContent = memo(function ExtensionContent({ instance }: Props) {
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
  const { content, hasChangedItself } = drawInstance(instance)
  // Not at once: who changes its record at each drawing would stop the page.
  useEffect(() => {
    if (!hasChangedItself) return
    const frame = requestAnimationFrame(drawAgain)
    return () => cancelAnimationFrame(frame)
  })
  return <>{content}</>
}, showsRecord)

let drawnInstance: VisibleWidget | undefined
/** As the latest drawings have left them. */
const drawnRecords = new WeakMap<VisibleWidget, WidgetRecord | undefined>()

function showsRecord(_: Props, { instance, widget }: Props): boolean {
  return drawnRecords.get(instance) === widget
}

/** While the view draws, not before: a failure of the author's code stays inside the boundary. */
function drawInstance(instance: VisibleWidget) {
  const findRecord = () => getWidgetRecord(instance.__widgetId)
  const before = findRecord()
  drawnInstance = instance
  try {
    const content = instance.render()
    drawnRecords.set(instance, findRecord())
    return { content, hasChangedItself: findRecord() !== before }
  } finally {
    drawnInstance = undefined
  }
}
