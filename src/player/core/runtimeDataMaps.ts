// Data of tables and list viewers that lives beside the store: rows change too often for it.
// Records, rows and overrides are values: each change puts new ones into the maps.
import type { CloudTableRow } from '#services/cloudDbClient.ts'
import type { GridRecord, WidgetAttributes } from '#work/records.ts'

/** By the id of the table's widget. */
export const tableDataMap = new Map<string, GridRecord>()

/** Rows of cloud tables by the table's id. */
export const cloudTableRowsCache = new Map<number, CloudTableRow[]>()

/** Ids of the list viewers that show a cloud table. */
export const dataSourceSubscribers = new Map<number, string[]>()

/** By list viewer id, "_" and slot key: what single rows (from 1) change on the slot's widget. */
export const listViewerChildOverrides = new Map<string, Record<number, WidgetAttributes>>()
