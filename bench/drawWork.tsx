import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'

import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { getStore, initStore } from '#player/core/store.ts'
import { ScreenView } from '#player/widgets/ScreenView.tsx'
import type { WidgetRecord } from '#work/records.ts'

/** The player has one store: only the work that was drawn last can be changed. */
export function drawWork(widgets: WidgetRecord[]): Element {
  const widgetIds = widgets.map(({ id }) => id)
  initStore({
    version: 3,
    initialScreenId: 'SCREEN_1',
    widgetMap: Object.fromEntries(widgets.map((widget) => [widget.id, widget])),
    screenList: [{ ...createScreenRecord('屏幕1'), id: 'SCREEN_1', widgetIds }],
  })
  return draw(
    <Provider store={getStore()}>
      <ScreenView id="SCREEN_1" />
    </Provider>,
  )
}

export function draw(page: ReactNode): Element {
  const root = document.body.appendChild(document.createElement('div'))
  flushSync(() => createRoot(root).render(page))
  return root
}
