import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'

import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { RumpleStage } from '#stage/components/rumpleStage.ts'

import { ActorView } from '../actor/ActorView.tsx'
import { backgroundAddress } from '../shared/backgroundAddress.ts'
import { BrushView } from '../brush/BrushView.tsx'
import { placeOf, widgetElement } from '../shared/widgetElement.ts'
import type { WidgetViewProps } from '../widgetViews.ts'
import './canvas.css'
import { setCanvasBackgroundColor, setCanvasBackgroundImage } from './canvasBackground.ts'
import type { CanvasAttributes } from './canvasModel.ts'
import { bindActorPressEvents, bindCanvasPressEvents } from './canvasPresses.ts'
import { fitStage, openCanvasStage, stageSizeOf, takeOverDrawing } from './canvasStage.ts'
import { getStage, setStage } from '../stages/stages.ts'

/** What can stand on a stage. */
const childViews = new Map([
  ['ACTOR_WIDGET', ActorView],
  ['BRUSH_WIDGET', BrushView],
])

/** A stage in the page. Its actors and brushes show there and draw nothing into the page itself. */
export function CanvasView({ widget, onload }: WidgetViewProps) {
  const { id, widgetIds = [] } = widget
  const { backgroundColor, backgroundImage, resizeMode }: CanvasAttributes = widget.attributes
  const { width, height } = stageSizeOf(widget)
  const picture = backgroundAddress(backgroundImage)
  const children = widgetIds
    .flatMap((childId) => getWidgetRecord(childId) ?? [])
    .filter(({ type }) => childViews.has(type))

  const surface = useRef<HTMLCanvasElement>(null)
  const [opened, setOpened] = useState<{ stage?: RumpleStage }>()
  const stage = opened?.stage
  useEffect(() => openCanvasStage(getWidgetRecord(id)!, surface.current!, setOpened), [id])

  // All this comes before the actors, which wait for an effect of the later kind. A program that draws
  // as soon as they are there would lose its drawing to a new size.
  useLayoutEffect(() => {
    if (stage) fitStage(stage, width, height)
  }, [stage, width, height])
  useLayoutEffect(() => {
    if (stage) setCanvasBackgroundColor(stage, backgroundColor)
  }, [stage, backgroundColor])
  useLayoutEffect(() => {
    if (stage) void setCanvasBackgroundImage(stage, picture, resizeMode)
  }, [stage, picture, resizeMode])
  useLayoutEffect(() => {
    if (!stage) return undefined
    const unbind = [bindCanvasPressEvents(id, stage), bindActorPressEvents(id, stage)]
    return () => unbind.forEach((end) => end())
  }, [stage, id])
  useLayoutEffect(() => {
    if (!stage) return
    const previous = children[0] && getStage(children[0].id)
    if (previous && previous !== stage) takeOverDrawing(id, stage, previous)
    for (const child of children) setStage(child.id, stage)
  })

  const reportChild = useReadiness(id, opened && (stage ? children.length : 0), onload)
  return (
    <>
      <div {...widgetElement(widget, 'canvas-view')} style={placeOf(widget)}>
        <canvas ref={surface} />
      </div>
      {stage &&
        children.map((child) => {
          const View = childViews.get(child.type)!
          return <View key={child.id} widget={child} onload={reportChild} />
        })}
    </>
  )
}

/** Gives what each child calls once. The canvas is ready when all have: at once, when it has none. */
function useReadiness(
  id: string,
  childCount: number | undefined,
  onload: WidgetViewProps['onload'],
) {
  const reports = useRef(0)
  const latest = useRef({ childCount, onload })
  useLayoutEffect(() => {
    latest.current = { childCount, onload }
  })
  // The screen hands over a new callback when it is to open again.
  useEffect(() => {
    if (childCount === 0) onload?.(id)
  }, [id, childCount, onload])
  return useCallback(() => {
    reports.current += 1
    if (reports.current === latest.current.childCount) latest.current.onload?.(id)
  }, [id])
}
