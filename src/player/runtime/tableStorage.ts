import { mapValues } from '#base/records.ts'
import { isBlobUrl } from '#base/urls.ts'
import { tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { gridDataStore } from '#services/gridStore.ts'
import type { GridRecord, GridRow, WidgetRecord } from '#work/records.ts'

import { toLastingAddress } from './pictureWrites.ts'
import { tellNotStored } from './storageNotice.ts'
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
      if (unreadTables.has(id) && (await isStored(id))) {
        throw new Error('it would replace rows that this run has never read')
      }
      const stored = withLastingPictures(table)
      await gridDataStore.put(stored)
      unreadTables.delete(id)
      unstoredTables.delete(id)
      if (change.isWatched) showData('TABLE_DATA_WIDGET', id, table)
      // The words are safe by now: a large photo takes a slow phone some seconds.
      void keepPictures(stored)
    } catch (failure) {
      unstoredTables.add(id)
      console.error('the changed table could not be stored', id, failure)
      tellNotStored()
    }
  }
  beingWritten.delete(id)
}

/** Damaged rows are none. */
const isStored = (id: string) => gridDataStore.get(id).then(Boolean, () => false)

/** By their addresses in this run, which end with the page. */
const lastingPictures = new Map<string, string>()
const beingKept = new Map<string, Promise<unknown>>()

const withLastingPictures = (table: GridRecord): GridRecord => ({
  ...table,
  data: table.data.map(
    (row) => mapValues(row, (cell) => lastingPictures.get(cell) ?? cell) as GridRow,
  ),
})

async function keepPictures({ id, data }: GridRecord): Promise<void> {
  const cells = data.flatMap((row) => Object.values(row).map(String))
  // Videos and sounds stay as they are.
  const pictures = cells.filter((cell) => isBlobUrl(cell) && lastingPictures.get(cell) !== cell)
  if (!pictures.length) return
  for (const address of pictures) await keepPicture(address)
  await storeTable(id, { isWatched: false })
}

/** Several tables may have it. */
function keepPicture(address: string): Promise<unknown> {
  const known = beingKept.get(address)
  if (known) return known
  const keeping = toLastingAddress(address).then((kept) => lastingPictures.set(address, kept))
  beingKept.set(address, keeping)
  return keeping
}

function take(id: string) {
  const change = unwritten.get(id)
  unwritten.delete(id)
  return change
}
