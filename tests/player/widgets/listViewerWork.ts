import type { WidgetRecord } from '#work/records.ts'

import { widgetRecord } from '../openWork.ts'

export const TABLE = 'TABLE_DATA_WIDGET_friends'
export const LIST = 'NEW_LIST_VIEWER_WIDGET_friends'

export const tableWidget = (...names: string[]): WidgetRecord =>
  widgetRecord({
    id: TABLE,
    title: '朋友',
    attributes: {
      db: {
        header: { COLUMN_a: { field: '姓名' }, COLUMN_b: { field: '头像' } },
        data: names.map((name, index) => ({ rowId: `r${index}`, COLUMN_a: name, COLUMN_b: '' })),
      },
    },
  })

/** A list of names with faces, and the widgets of its slots. */
export function listViewer(
  attributes: Record<string, unknown> = {},
  { id = LIST, ...fields }: Partial<WidgetRecord> = {},
): WidgetRecord[] {
  const slot = (type: string, name: string, dataBindings: string) => {
    const widget = widgetRecord({ id: `${type}_${name}_${id}`, parentId: id })
    widget.type = type
    return { widget, slot: { label: name, widgetId: widget.id, dataBindings } }
  }
  const title = slot('TEXT_WIDGET', 'title', 'COLUMN_a')
  title.widget.attributes = { content: '标题', color: '#333', fontSize: 16, lineClamp: 1 }
  const avatar = slot('IMAGE_WIDGET', 'avatar', 'COLUMN_b')
  avatar.widget.attributes = { fileId: 'data:image/png;base64,iVBORw0KGgo=' }
  const list = widgetRecord({
    id,
    size: { width: 300, height: 400 },
    attributes: {
      dataSource: TABLE,
      templateType: 'AVATAR_AND_TITLE_SUBTITLE',
      templateRenderType: 'tiled',
      templateSlotMap: { titleSlot: title.slot, avatarSlot: avatar.slot },
      ...attributes,
    },
    ...fields,
  })
  return [list, title.widget, avatar.widget]
}
