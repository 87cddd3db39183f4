import type { TemplateSlot } from '#work/listViewerTemplates.ts'
import type { ListViewerTemplate } from '#work/widgetTypes.ts'

export interface ListViewerAttributes {
  backgroundColor?: string
  /** The id of a table's widget, or the number of a cloud table. */
  dataSource?: string | number
  templateType?: ListViewerTemplate
  /** "tiled" draws rows edge to edge, anything else draws cards. */
  templateRenderType?: string
  templateSlotMap?: Record<string, TemplateSlot>
  disabled?: boolean
}

export const LIST_VIEWER_MIN_WIDTH = 200
export const LIST_VIEWER_MAX_WIDTH = 428
export const LIST_VIEWER_MIN_HEIGHT = 100
export const LIST_VIEWER_MAX_HEIGHT = 926

/** Names a slot of a list viewer for its events and for what single rows change. */
export const slotKey = (listViewerId: string, slotName: string): string =>
  `${listViewerId}_${slotName}`
