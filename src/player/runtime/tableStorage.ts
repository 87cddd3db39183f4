import { tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { gridDataStore } from '#services/gridStore.ts'
import type { GridRecord, WidgetRecord } from '#work/records.ts'

import { showData } from './watchedData.ts'

/** The table as the work brought it. */
export const packagedTable = ({ id, title, attributes }: WidgetRecord): GridRecord => ({
  name: title,
  header: {},
  data: [],
  ...(attributes.db as Partial<GridRecord> | undefined),
  id,
})

/** Tables with changes that no write has taken yet, and whether the author's data watch waits for them. */
const unwritten = new Map<string, { isWatched: boolean }>()
const beingWritten = new Set<string>()

/** Tables that have begun with the work's rows, since those on the device couldn't be read. */
export const unreadTables = new Set<string>()

/**
 * Keeps the changed table on the device. Each write takes the whole table, so changes that come
 * during a write go together with the next.
 */
export async function storeTable(id: string, { isWatched }: { isWatched: boolean }): Promise<void> {
  unwritten.set(id, { isWatched: isWatched || Boolean(unwritten.get(id)?.isWatched) })
  if (beingWritten.has(id)) return
  beingWritten.add(id)
  for (let change = take(id); change; change = take(id)) {
    const table = tableDataMap.get(id)!
    try {
      if (unreadTables.has(id) && (await isStored(id))) {
        throw new Error('it would replace rows that this run has never read')
      }
      await gridDataStore.put(table)
      unreadTables.delete(id)
      if (change.isWatched) showData('TABLE_DATA_WIDGET', id, table)
    } catch (failure) {
      console.error('the changed table could not be stored', id, failure)
    }
  }
  beingWritten.delete(id)
}

/** Damaged rows are none. */
const isStored = (id: string) => gridDataStore.get(id).then(Boolean, () => false)

function take(id: string) {
  const change = unwritten.get(id)
  unwritten.delete(id)
  return change
}
