import { toCssColor } from '#base/colours.ts'
import { cssUrl } from '#base/cssUrl.ts'
import { getEventHandlers } from '#player/core/eventBus.ts'
import { getStore } from '#player/core/store.ts'
import { widgetEventKey } from '#player/core/widgetEventKey.ts'
import { resolveImageUrl } from '#player/runtime/resources.ts'
import type { WidgetRecord } from '#work/records.ts'
import { ScaleMode } from '#work/widgetTypes.ts'

import { pressedByKeys } from '../shared/pressedByKeys.ts'
import { reportPress } from '../shared/reportPress.ts'
import { placeOf, spokenName, widgetElement } from '../shared/widgetElement.ts'
import { IMAGE_PLACEHOLDER_URL, TRANSPARENT_GIF, type ImageAttributes } from './imageModel.ts'
import { emitImagePress } from './imageOperations.ts'

import './image.css'

export function ImageView({ widget }: { widget: WidgetRecord }) {
  const { fileId, backgroundColor, borderRadius, resizeMode } = widget.attributes as ImageAttributes
  const isInList = Boolean(widget.parentId)
  const url = resolveImageUrl(fileId) || (isInList ? IMAGE_PLACEHOLDER_URL : TRANSPARENT_GIF)
  const [backgroundSize, objectFit] =
    resizeMode === 'stretch'
      ? (['100% 100%', 'fill'] as const)
      : resizeMode === 'contain'
        ? (['contain', 'contain'] as const)
        : (['cover', 'cover'] as const)
  return (
    <div
      {...widgetElement(widget, isInList ? 'image-view image-view-in-list' : 'image-view')}
      {...(isButton(widget) && {
        role: 'button',
        'aria-label': spokenName(widget),
        ...pressedByKeys,
      })}
      data-type={widget.type}
      data-scale-mode={ScaleMode.PROPORTIONAL}
      style={{
        ...placeOf(widget),
        ...(isInList && { width: '100%', height: '100%' }),
        backgroundColor: toCssColor(backgroundColor),
        backgroundImage: cssUrl(url),
        backgroundRepeat: 'no-repeat',
        backgroundPosition: 'center center',
        backgroundSize,
        borderRadius,
      }}
      onClick={() => reportPress(widget, 'onImagePress', emitImagePress)}
    >
      <img src={url} alt="" style={{ borderRadius, objectFit }} />
    </div>
  )
}

/** Whether the program waits for presses on the image. Its handlers stand before the first drawing. */
function isButton({ id, type }: WidgetRecord): boolean {
  const { currentScreenId } = getStore().getState()
  const keys = [id, currentScreenId].map((target) => widgetEventKey(type, 'onImagePress', target))
  return (
    getEventHandlers('PRESS_OUT', id).length > 0 ||
    keys.some((key) => getEventHandlers('WIDGET_EVENT', key).length > 0)
  )
}
