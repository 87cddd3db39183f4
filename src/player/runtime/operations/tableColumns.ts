// For the editor, which changes the columns of a table while the work is tried out.
import { setDifference } from '#base/lists.ts'
import { hasOwn } from '#base/values.ts'
import { tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { gridDataStore } from '#services/gridStore.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { GridRecord } from '#work/records.ts'

import { packagedTable } from '../tableStorage.ts'
import { showData } from '../watchedData.ts'

export function setIndexedDbCache(): void {
  for (const table of tableDataMap.values()) {
    gridDataStore.put(table).then(
      (key) => console.info('table stored', key),
      (failure: unknown) => console.info('table not stored', table.id, failure),
    )
  }
}

type Header = GridRecord['header']

export function calculateGridColumnDifference(oldHeader: Header, newHeader: Header) {
  const [oldIds, ids] = [Object.keys(oldHeader), Object.keys(newHeader)]
  return {
    addColumnsIds: setDifference(ids, oldIds),
    removeColumnsIds: setDifference(oldIds, ids),
    updateColumns: ids.filter(
      (id) => hasOwn(oldHeader, id) && oldHeader[id]!.field !== newHeader[id]!.field,
    ),
  }
}

/** Gives the stored table the new columns: its rows, which the program may have changed, stay. */
export async function TableDataSynchronizeIndexedDB(
  id: string,
  oldTable: GridRecord,
  newTable: GridRecord,
): Promise<GridRecord | undefined> {
  const stored = await gridDataStore.get(id)
  const changes = calculateGridColumnDifference(oldTable.header, newTable.header)
  await gridDataStore.put(stored ? withColumnsOf(newTable, stored, changes) : newTable)
  return gridDataStore.get(id)
}

function withColumnsOf(
  { header, data }: GridRecord,
  stored: GridRecord,
  { addColumnsIds, removeColumnsIds }: ReturnType<typeof calculateGridColumnDifference>,
): GridRecord {
  const rows = stored.data.map((row, index) => {
    const changed = { ...row }
    for (const id of removeColumnsIds) delete changed[id]
    for (const id of addColumnsIds) changed[id] = data[index]?.[id] ?? ''
    return changed
  })
  return { ...stored, header, data: rows }
}

/** Gives a table its first rows again. */
export async function resetTableDataIndexedDB(id: string): Promise<void> {
  const widget = getWidgetById(id)
  if (!widget) return
  if (await gridDataStore.get(id)) await gridDataStore.put(packagedTable(widget))
  showData('TABLE_DATA_WIDGET', id, widget.attributes.db)
}
