// The browser's camera gives addresses that end with the page. Stored tables have smaller pictures in their place.
import { mapValues } from '#base/records.ts'
import { isBlobUrl } from '#base/urls.ts'
import type { GridRecord, GridRow } from '#work/records.ts'

import { toLastingAddress } from './pictureWrites.ts'

/** By the addresses of this run. Videos and sounds keep theirs. */
const keptPictures = new Map<string, string>()
/** Several tables may have the same picture. */
const beingKept = new Map<string, Promise<unknown>>()

export const withKeptPictures = (table: GridRecord): GridRecord => ({
  ...table,
  data: table.data.map(
    (row) => mapValues(row, (cell) => keptPictures.get(cell) ?? cell) as GridRow,
  ),
})

/** Whether the table had pictures that are only kept now. */
export async function keepNewPictures({ data }: GridRecord): Promise<boolean> {
  const cells = data.flatMap((row) => Object.values(row).map(String))
  const pictures = cells.filter((cell) => isBlobUrl(cell) && keptPictures.get(cell) !== cell)
  for (const address of pictures) await keepPicture(address)
  return pictures.length > 0
}

function keepPicture(address: string): Promise<unknown> {
  const known = beingKept.get(address)
  if (known) return known
  const keeping = toLastingAddress(address).then((kept) => keptPictures.set(address, kept))
  beingKept.set(address, keeping)
  return keeping
}
