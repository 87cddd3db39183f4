// Data of tables and list viewers that lives beside the store: rows change too often for it.

/** Table records by the id of their widget. */
export const tableDataMap = new Map<string, unknown>()

/** Rows of cloud tables by the table's id. */
export const cloudTableRowsCache = new Map<number, unknown[]>()

/** Ids of the list viewers that show a cloud table. */
export const dataSourceSubscribers = new Map<number, string[]>()

/** By list viewer id, "_" and slot key: what single rows (from 1) change on the slot's widget. */
export const listViewerChildOverrides = new Map<string, Record<number, Record<string, unknown>>>()
