import { tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { gridDataStore } from '#services/gridStore.ts'
import type { GridRecord, WidgetRecord } from '#work/records.ts'

import { tellNotStored } from './storageNotice.ts'
import { keepNewPictures, withKeptPictures } from './tablePictures.ts'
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

/** Tables with changes for which the device had no room. */
const unstoredTables = new Set<string>()

/** Whether the device has all that the program has changed. */
export const hasStoredChanges = (id: string): boolean =>
  !beingWritten.has(id) && !unstoredTables.has(id)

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
      if (unreadTables.has(id) && (await hasRowsOnDevice(id))) {
        throw new Error('it would replace rows that this run has never read')
      }
      const stored = withKeptPictures(table)
      await gridDataStore.put(stored)
      unreadTables.delete(id)
      unstoredTables.delete(id)
      if (change.isWatched) showData('TABLE_DATA_WIDGET', id, table)
      // The words are safe by now: a large photo takes a slow phone some seconds.
      void storePictures(stored)
    } catch (failure) {
      unstoredTables.add(id)
      console.error('the changed table could not be stored', id, failure)
      tellNotStored()
    }
  }
  beingWritten.delete(id)
}

/** Damaged rows are none. */
const hasRowsOnDevice = (id: string) => gridDataStore.get(id).then(Boolean, () => false)

async function storePictures(table: GridRecord): Promise<void> {
  if (await keepNewPictures(table)) await storeTable(table.id, { isWatched: false })
}

function take(id: string) {
  const change = unwritten.get(id)
  unwritten.delete(id)
  return change
}
