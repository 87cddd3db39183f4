// What a list viewer's row is made of: for each template its slots, and the widgets that fill them at first.
import { settings } from '#base/settings.ts'

import type { WidgetAttributes } from './records.ts'
import { type ListViewerTemplate, WidgetType } from './widgetTypes.ts'

export type ListViewerSlotName =
  | 'titleSlot'
  | 'subTitleSlot'
  | 'imageSlot'
  | 'avatarSlot'
  | 'descSlot'
  | 'bannerSlot'

/** A slot of one list viewer, as its attribute `templateSlotMap` holds it by name. */
export interface TemplateSlot {
  label: string
  widgetId: string
  /** The id of the column that fills the slot, or the empty text. */
  dataBindings: string
}

/** By name. */
export type TemplateSlotMap = Readonly<Record<string, TemplateSlot>>

export const isListViewer = ({ type }: { type: string }): boolean =>
  type === WidgetType.LIST_VIEWER_WIDGET || type === WidgetType.NEW_LIST_VIEWER_WIDGET

interface SlotWidget {
  widgetType: 'TEXT_WIDGET' | 'IMAGE_WIDGET'
  titleMessageId: string
  contentMessageId?: string
  attributes: WidgetAttributes
}

const text = (
  title: string,
  color: string,
  fontSize: number,
  lineClamp?: number,
  content = title,
): SlotWidget => ({
  widgetType: 'TEXT_WIDGET',
  titleMessageId: `ListViewerWidget.${title}`,
  contentMessageId: `ListViewerWidget.${content}`,
  attributes: { color, fontSize, ...(lineClamp && { lineClamp }) },
})

const picture = (title: string, file: string, attributes?: WidgetAttributes): SlotWidget => ({
  widgetType: 'IMAGE_WIDGET',
  titleMessageId: `ListViewerWidget.${title}`,
  attributes: {
    fileId: `${settings.staticFileBase}vto-uploader/2021/12/${file}.png`,
    ...attributes,
  },
})

const title = text('title', '#333', 16, 1)
const subTitle = text('subTitle', '#666', 12)
const clampedSubTitle = text('subTitle', '#999', 12, 1)
const longDescription = text('desc', '#333', 14, 2, 'longDesc')
const image = picture('image', 'a80a5ee221aae631f2b8d734b05e34da')
const banner = picture('banner', '4f067ac58261bd9207c8c9fe4f98f684')
const avatar = picture('avatar', '8197a549a1134d2b3e74827779beda72', {
  borderRadius: '50%',
  resizeMode: 'cover',
})

/** The order of the slots is that in which their widgets are made. */
export const LIST_VIEWER_TEMPLATE_SLOTS: Record<
  ListViewerTemplate,
  Partial<Record<ListViewerSlotName, SlotWidget>>
> = {
  ONLY_TITLE: { titleSlot: title },
  TITLE_AND_SUBTITLE: { subTitleSlot: subTitle, titleSlot: title },
  IMAGE_TITLE_AND_SUBTITLE: { subTitleSlot: subTitle, titleSlot: title, imageSlot: image },
  AVATAR_AND_TITLE_SUBTITLE: {
    subTitleSlot: clampedSubTitle,
    titleSlot: title,
    avatarSlot: avatar,
  },
  IMAGE_AND_TITLE_DESC: {
    descSlot: text('tips', '#999', 12, 1),
    titleSlot: text('title', '#333', 14, 2, 'longTitle'),
    imageSlot: image,
  },
  AVATAR_TITLE_SUBTITLE_AND_IMAGE_DESC: {
    descSlot: longDescription,
    bannerSlot: banner,
    subTitleSlot: clampedSubTitle,
    titleSlot: title,
    avatarSlot: avatar,
  },
  IMAGE_AND_AVATAR_TITLE_SUBTITLE_AND_DESC: {
    descSlot: longDescription,
    subTitleSlot: clampedSubTitle,
    titleSlot: title,
    avatarSlot: avatar,
    bannerSlot: banner,
  },
}
