import { useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react'

import { getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { RumpleStage } from '#stage/components/rumpleStage.ts'
import type { WidgetRecord } from '#work/records.ts'

import { ActorView } from '../actor/ActorView.tsx'
import { BrushView } from '../brush/BrushView.tsx'
import { backgroundAddress } from '../shared/backgroundAddress.ts'
import { placeOf, widgetElement } from '../shared/widgetElement.ts'
import { getStage, setStage } from '../stages/stages.ts'

import './canvas.css'
import type { WidgetViewProps } from '../widgetViews.ts'
import { setCanvasBackgroundColor, setCanvasBackgroundImage } from './canvasBackground.ts'
import type { CanvasAttributes } from './canvasModel.ts'
import { bindActorPressEvents, bindCanvasPressEvents } from './canvasPresses.ts'
import { fitStage, openCanvasStage, stageSizeOf, takeOverDrawing } from './canvasStage.ts'

/** What can stand on a stage. */
const childViews = new Map([
  ['ACTOR_WIDGET', ActorView],
  ['BRUSH_WIDGET', BrushView],
])

/** A stage in the page. Its actors and brushes show there and draw nothing into the page itself. */
export function CanvasView({ widget, onload }: WidgetViewProps) {
  const { id, widgetIds = [] } = widget
  const children = widgetIds
    .flatMap((childId) => getWidgetRecord(childId) ?? [])
    .filter(({ type }) => childViews.has(type))

  const surface = useRef<HTMLCanvasElement>(null)
  const [opened, setOpened] = useState<{ stage?: RumpleStage }>()
  const stage = opened?.stage
  useEffect(() => openCanvasStage(getWidgetRecord(id)!, surface.current!, setOpened), [id])

  const reportChild = useReadiness(id, opened && (stage ? children.length : 0), onload)
  return (
    <>
      <div {...widgetElement(widget, 'canvas-view')} style={placeOf(widget)}>
        <canvas ref={surface} />
      </div>
      {stage && (
        <>
          <StageSetting
            widget={widget}
            stage={stage}
            childIds={children.map((child) => child.id)}
          />
          {children.map((child) => {
            const View = childViews.get(child.type)!
            return <View key={child.id} widget={child} onload={reportChild} />
          })}
        </>
      )}
    </>
  )
}

interface SettingProps {
  widget: WidgetRecord
  stage: RumpleStage
  childIds: string[]
}

/**
 * Keeps the stage like its record. It stands before the children, so that they come right after it: a
 * program that draws all the time would lose its drawing to a new size, or to a stage without brushes.
 */
function StageSetting({ widget, stage, childIds }: SettingProps) {
  const { id } = widget
  const { backgroundColor, backgroundImage, resizeMode }: CanvasAttributes = widget.attributes
  const { width, height } = stageSizeOf(widget)
  const picture = backgroundAddress(backgroundImage)
  useLayoutEffect(() => fitStage(stage, width, height), [stage, width, height])
  useLayoutEffect(() => setCanvasBackgroundColor(stage, backgroundColor), [stage, backgroundColor])
  useLayoutEffect(() => {
    void setCanvasBackgroundImage(stage, picture, resizeMode)
  }, [stage, picture, resizeMode])
  useLayoutEffect(() => {
    const unbind = [bindCanvasPressEvents(id, stage), bindActorPressEvents(id, stage)]
    return () => unbind.forEach((end) => end())
  }, [stage, id])
  useLayoutEffect(() => {
    const previous = childIds[0] && getStage(childIds[0])
    if (previous && previous !== stage) takeOverDrawing(id, stage, previous)
    for (const childId of childIds) setStage(childId, stage)
  })
  return null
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
