// The rows of cloud tables that list viewers show: read at the start, and after each change by this app.
import { isNativeShell } from '#base/platform.ts'
import { cloudTableRowsCache, dataSourceSubscribers } from '#player/core/runtimeDataMaps.ts'
import { findShellPlugin } from '#player/core/shellPlugins.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { listCloudTableRows } from '#services/cloudDbClient.ts'
import { UNEXPLAINED } from '#services/cloudReplies.ts'
import type { WidgetRecord } from '#work/records.ts'

import { redrawListViewer } from '../listViewerUpdates.ts'
import { getWidgetAttributes } from '../widgetAccess.ts'

/** The start of the app doesn't wait for it. */
export async function initializeCloudTableDataMap(
  widgetMap: Record<string, WidgetRecord>,
): Promise<void> {
  for (const { id, type, attributes } of Object.values(widgetMap)) {
    const { dataSource } = attributes
    if (type !== 'NEW_LIST_VIEWER_WIDGET' || typeof dataSource !== 'number') continue
    dataSourceSubscribers.set(dataSource, [...(dataSourceSubscribers.get(dataSource) ?? []), id])
  }
  for (const tableId of dataSourceSubscribers.keys()) await readRows(tableId)
  for (const ids of dataSourceSubscribers.values()) ids.forEach(redrawListViewer)
}

/** Never fails. */
export async function cloudTableDataChange(tableId: number): Promise<void> {
  const ids = dataSourceSubscribers.get(tableId)
  if (!ids || !(await readRows(tableId))) return
  // The program may have given a list viewer another table.
  ids.filter((id) => getWidgetAttributes(id)?.dataSource === tableId).forEach(redrawListViewer)
}

/** False when the old rows stay. */
async function readRows(tableId: number): Promise<boolean> {
  try {
    cloudTableRowsCache.set(tableId, (await listCloudTableRows(tableId)) ?? [])
    return true
  } catch (failure) {
    const { message } = failure as Error
    const msg = /network error/i.test(message) ? '网络异常' : message || UNEXPLAINED
    const messageId = 'listViewerDataSourceFetchError'
    WidgetValidator.log({ type: 'error', messageId, values: { msg } })
    const text = '网络不稳定，部分云数据源获取失败，可能影响作品效果'
    if (isNativeShell()) findShellPlugin('plugins.toast')?.showShortTop(text)
    return false
  }
}
