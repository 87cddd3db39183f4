import type { ReactNode } from 'react'
import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'

import { getStore, initStore } from '#player/core/store.ts'
import { ScreenView } from '#player/widgets/ScreenView.tsx'
import type { WidgetRecord } from '#work/records.ts'

/** The player has one store: only the work that was drawn last can be changed. */
export function drawWork(widgets: WidgetRecord[]): Element {
  initStore({
    version: 3,
    initialScreenId: 'SCREEN_1',
    widgetMap: Object.fromEntries(widgets.map((widget) => [widget.id, widget])),
    screenList: [
      {
        id: 'SCREEN_1',
        title: '屏幕1',
        type: 'SCREEN',
        position: { x: 0, y: 0 },
        size: { width: 360, height: 640 },
        widgetIds: widgets.map(({ id }) => id),
        invisibleWidgetIds: [],
        backgroundColor: '#FFFFFFFF',
        backgroundImage: '',
        backgroundImageResizeMode: 'cover',
      },
    ],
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
