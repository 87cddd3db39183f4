// The browser's camera gives addresses that end with the page. Stored tables have smaller pictures in their place.
import { memoize } from '#base/memoize.ts'
import { mapValues } from '#base/records.ts'
import { isBlobUrl } from '#base/urls.ts'
import type { GridRecord, GridRow } from '#work/records.ts'

import { toLastingAddress } from './pictureWrites.ts'

/** By the addresses of this run. Videos and sounds keep theirs. */
const keptPictures = new Map<string, string>()

export function withKeptPictures(table: GridRecord, omitted: readonly string[] = []): GridRecord {
  const keep = (cell: string) => (omitted.includes(cell) ? cell : (keptPictures.get(cell) ?? cell))
  return { ...table, data: table.data.map((row) => mapValues(row, keep) as GridRow) }
}

/** Addresses of the table's pictures that its copy on the device lacks. */
export function findUnstoredPictures(table: GridRecord, stored: GridRecord | undefined): string[] {
  const onDevice = new Set(stored && listCells(stored))
  return listCells(table).filter((cell) => {
    const picture = keptPictures.get(cell)
    return picture !== undefined && !onDevice.has(picture)
  })
}

const listCells = ({ data }: GridRecord) => data.flatMap((row) => Object.values(row))

/** Whether the table had pictures that are only kept now. */
export async function keepNewPictures(table: GridRecord): Promise<boolean> {
  const cells = listCells(table).map(String)
  const pictures = cells.filter((cell) => isBlobUrl(cell) && keptPictures.get(cell) !== cell)
  for (const address of pictures) await keepPicture(address)
  return pictures.length > 0
}

/** Several tables may have the same picture. */
const keepPicture = memoize(async (address) => {
  keptPictures.set(address, await toLastingAddress(address))
})
