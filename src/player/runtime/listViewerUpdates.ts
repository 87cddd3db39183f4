import { getStore } from '#player/core/store.ts'
import type { WidgetRecord } from '#work/records.ts'

import { updateWidgetAttribute } from './widgetAccess.ts'

const LIST_VIEWER_TYPES = ['LIST_VIEWER_WIDGET', 'NEW_LIST_VIEWER_WIDGET']

/** List viewers draw again when their own record changes: what they show stands outside it. */
export function redrawListViewers(isMeant: (widget: WidgetRecord) => boolean): void {
  for (const widget of getStore().getState().widgetMap.values()) {
    if (LIST_VIEWER_TYPES.includes(widget.type) && isMeant(widget)) redrawListViewer(widget.id)
  }
}

let lastStamp = 0

export function redrawListViewer(id: string): void {
  // Two changes within a millisecond are two.
  lastStamp = Math.max(Date.now(), lastStamp + 1)
  updateWidgetAttribute(id, 'dataUpdatedAt', lastStamp)
}
