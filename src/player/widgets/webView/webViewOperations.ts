import { emits, registersFor } from '#player/core/eventPairs.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import {
  attributeGetter,
  attributeSetter,
  positionGetter,
  sizeGetter,
} from '#player/runtime/attributeOperations.ts'
import { updateWidgetAttributes, updateWidgetVisible } from '#player/runtime/widgetAccess.ts'

import type { WebViewAttributes } from './webViewModel.ts'

export const onWebViewWidgetStartLoad = registersFor('START_LOAD')
export const emitWebViewWidgetStartLoad = emits('START_LOAD')
export const onWebViewWidgetLoaded = registersFor('LOADED')
export const emitWebViewWidgetLoaded = emits('LOADED')
export const onWebViewWidgetLoadError = registersFor('LOADED_ERROR')
export const emitWebViewWidgetLoadError = emits('LOADED_ERROR')

export const getWebViewWidgetHeight = sizeGetter('height')
export const getWebViewWidgetWidth = sizeGetter('width')
export const getWebViewWidgetPositionX = positionGetter('x')
export const getWebViewWidgetPositionY = positionGetter('y')
export const getWebViewWidgetUrl = attributeGetter<WebViewAttributes>('url')

export function setWebViewWidgetUrl(id: string, url: unknown): void {
  const input = { messageId: 'mustToBeString', values: { name: 'webview' } } as const
  if (!WidgetValidator.condition(typeof url === 'string', input)) return
  updateWidgetAttributes<WebViewAttributes>(id, { url })
}

/** A new time gives the view a new frame, which loads the page again. */
export const refreshWebViewWidget = (id: string): void =>
  updateWidgetAttributes<WebViewAttributes>(id, { refreshTimestamp: Date.now() })

export const setWebViewWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
export const setWebViewWidgetDisabled = attributeSetter<WebViewAttributes>('disabled')
