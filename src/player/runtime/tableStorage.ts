// What the device keeps of the running work's tables.
import { isServerSide } from '#base/platform.ts'
import { writeStoredText } from '#base/storage.ts'
import { tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { gridDataStore } from '#services/gridStore.ts'
import type { GridRecord, GridRow, WidgetRecord } from '#work/records.ts'

import { redrawListViewers } from './listViewerUpdates.ts'
import { tellNotStored } from './storageNotice.ts'
import { findUnstoredPictures, keepNewPictures, withKeptPictures } from './tablePictures.ts'
import { showData } from './watchedData.ts'

/** Tables with changes that no write has taken yet, and whether the author's data watch waits for them. */
const unwritten = new Map<string, { isWatched: boolean }>()
const beingWritten = new Set<string>()
/** Those with changes for which the device had no room. */
const unstored = new Set<string>()
/** Those that have begun with the work's rows, since the device's couldn't be read. */
const unread = new Set<string>()

/** The table as the work brought it. */
export const packagedTable = ({ id, title, attributes }: WidgetRecord): GridRecord => ({
  name: title,
  header: {},
  data: [],
  ...(attributes.db as Partial<GridRecord> | undefined),
  id,
})

/** With the rows that earlier runs have stored. */
export async function openTables(widgets: readonly WidgetRecord[]): Promise<void> {
  const stored = new Map((await readTables(widgets)).map((table) => [table.id, table]))
  for (const widget of widgets) {
    tableDataMap.set(widget.id, withStoredRows(widget, stored.get(widget.id)))
  }
  redrawListViewers(() => true)
  if (!isServerSide()) followOtherPages(widgets)
}

/** Those of all apps lie together: where one is damaged, each has to be read by itself. */
async function readTables(widgets: readonly WidgetRecord[]): Promise<GridRecord[]> {
  try {
    return await gridDataStore.getAll()
  } catch (failure) {
    console.error('indexed idxDB.getAll catch', failure)
  }
  const readings = widgets.map(({ id }) => gridDataStore.get(id).catch(() => void unread.add(id)))
  return (await Promise.all(readings)).flatMap((table) => table ?? [])
}

/** Each page with the app names there the table that it has written last. */
const WRITTEN = 'TABLE_WRITTEN'

/**
 * Each write takes the whole table, and would replace what other pages with the app have stored. So a page reads again
 * what another one has written, and everything when somebody comes back to it: hidden pages may sleep.
 */
function followOtherPages(widgets: readonly WidgetRecord[]): void {
  const readAgain = async (changed: readonly WidgetRecord[]) => {
    await Promise.all(changed.map(takeStoredRows))
    redrawListViewers(() => true)
  }
  document.addEventListener('visibilitychange', () => {
    if (!document.hidden) void readAgain(widgets)
  })
  window.addEventListener('storage', ({ key, newValue }) => {
    if (key === WRITTEN) void readAgain(widgets.filter(({ id }) => newValue?.startsWith(`${id} `)))
  })
}

// The same text again would be no news.
const tellOtherPages = (id: string) => writeStoredText(WRITTEN, `${id} ${Math.random()}`)

async function takeStoredRows(widget: WidgetRecord): Promise<void> {
  const { id } = widget
  // The device lacks what the program has changed.
  if (beingWritten.has(id) || unstored.has(id)) return
  const known = tableDataMap.get(id)
  const stored = await gridDataStore.get(id).catch(() => undefined)
  if (!stored || tableDataMap.get(id) !== known) return
  unread.delete(id)
  tableDataMap.set(id, withStoredRows(widget, stored))
}

/** Columns and names are always those of the work. */
function withStoredRows(widget: WidgetRecord, stored: GridRecord | undefined): GridRecord {
  const table = packagedTable(widget)
  const rows = stored?.data
  if (!rows) return table
  const isReplaced = widget.type === 'TABLE_DATA_WIDGET'
  return { ...table, data: isReplaced ? rows : withStoredCells(table.data, rows) }
}

/** Older works add no rows of their own: they keep the work's, with the cells that were changed. */
function withStoredCells(rows: GridRow[], storedRows: GridRow[]): GridRow[] {
  const stored = new Map(storedRows.map((row) => [row.rowId, row]))
  return rows.map((row) => ({ ...row, ...stored.get(row.rowId) }))
}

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
      if (unread.has(id) && (await hasRowsOnDevice(id))) {
        throw new Error('it would replace rows that this run has never read')
      }
      const stored = withKeptPictures(table)
      await gridDataStore.put(stored).catch((failure) => storeWords(table, failure))
      tellOtherPages(id)
      unread.delete(id)
      unstored.delete(id)
      if (change.isWatched) showData('TABLE_DATA_WIDGET', id, table)
      // The words are safe by now: a large photo takes a slow phone some seconds.
      void storePictures(stored)
    } catch (failure) {
      unstored.add(id)
      reportFailure(id, failure)
    }
  }
  beingWritten.delete(id)
}

/** Where new photos are too large for the device, there may be room for all else. */
async function storeWords(table: GridRecord, failure: unknown): Promise<void> {
  const pictures = findUnstoredPictures(table, await gridDataStore.get(table.id))
  if (!pictures.length) throw failure
  await gridDataStore.put(withKeptPictures(table, pictures))
  reportFailure(table.id, failure)
}

function reportFailure(id: string, failure: unknown): void {
  console.error('the changed table could not be stored', id, failure)
  tellNotStored()
}

/** Damaged rows are none. */
const hasRowsOnDevice = (id: string) => gridDataStore.get(id).then(Boolean, () => false)

async function storePictures(table: GridRecord): Promise<void> {
  if (!(await keepNewPictures(table))) return
  // Another page may have written to the table meanwhile.
  const storing = gridDataStore.change(table.id, withKeptPictures)
  await storing.then(
    () => tellOtherPages(table.id),
    (failure) => reportFailure(table.id, failure),
  )
}

function take(id: string) {
  const change = unwritten.get(id)
  unwritten.delete(id)
  return change
}
