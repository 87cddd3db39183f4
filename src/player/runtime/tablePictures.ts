// The browser's camera gives addresses that end with the page. Stored tables have smaller pictures in their place.
import { memoize } from '#base/memoize.ts'
import { mapValues } from '#base/records.ts'
import { isBlobUrl } from '#base/urls.ts'
import type { GridRecord, GridRow } from '#work/records.ts'

import { toLastingAddress } from './pictureWrites.ts'

/** By the addresses of this run. Videos and sounds keep theirs. */
const keptPictures = new Map<string, string>()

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

/** Several tables may have the same picture. */
const keepPicture = memoize(async (address) => {
  keptPictures.set(address, await toLastingAddress(address))
})
