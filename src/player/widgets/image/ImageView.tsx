import { toCssColor } from '#base/colours.ts'
import { cssUrl } from '#base/cssUrl.ts'
import { resolveImageUrl } from '#player/runtime/resources.ts'
import type { WidgetRecord } from '#work/records.ts'
import { ScaleMode } from '#work/widgetTypes.ts'

import { reportPress } from '../shared/reportPress.ts'
import { placeOf, widgetElement } from '../shared/widgetElement.ts'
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
