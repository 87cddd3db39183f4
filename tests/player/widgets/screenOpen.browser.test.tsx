/*
 * Renders a screen with two canvases whose loading the test controls, and checks when the screen's
 * open handler runs and with which parameter. `SlowCanvas` takes the place of the canvas view and
 * leaves its `onload` in `report`, where the test calls it when it wants that canvas to be ready.
 */
import { useEffect } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'
import { expect, test } from 'vitest'

import { getStore } from '#player/core/store.ts'
import { navigateToScreen, onScreenOpen } from '#player/operations.ts'
import { ScreenView } from '#player/widgets/ScreenView.tsx'
import { addWidgetView, type WidgetViewProps } from '#player/widgets/widgetViews.ts'

import { openWork, widgetRecord } from '../openWork.ts'

/** What each canvas calls when its stage is ready. */
const report: Record<string, () => void> = {}

function SlowCanvas({ widget: { id }, onload }: WidgetViewProps) {
  // Runs again when `onload` changes, so `report` holds the callback of the latest render.
  useEffect(() => {
    report[id] = () => onload?.(id)
  }, [id, onload])
  return null
}

test('a screen opens with its newest parameter, also when that came while its canvases were loading', async () => {
  addWidgetView('CANVAS_WIDGET', SlowCanvas)
  openWork(['CANVAS_WIDGET_1', 'CANVAS_WIDGET_2'].map((id) => widgetRecord({ id })))
  const opened: unknown[] = []
  onScreenOpen('SCREEN_1', (param: unknown) => opened.push(param))
  const root = createRoot(document.body.appendChild(document.createElement('div')))
  // Rendering is forced to finish here, because the next step already needs the callbacks in
  // `report`.
  flushSync(() =>
    root.render(
      <Provider store={getStore()}>
        <ScreenView id="SCREEN_1" />
      </Provider>,
    ),
  )
  report.CANVAS_WIDGET_1!()
  flushSync(() => navigateToScreen(1, 'new'))
  // One canvas is still loading, so the handler has to wait even though the new parameter has
  // arrived.
  expect(opened).toEqual([])
  report.CANVAS_WIDGET_2!()
  // The last canvas sets off a single opening, with the parameter that came in between.
  expect(opened).toEqual(['new'])
  root.unmount()
})
