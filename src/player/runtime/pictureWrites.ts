// Documents keep public addresses of pictures. Until a picture that only this phone has is uploaded, the
// program may have changed its key again.
import { shrinkImage } from '#base/files.ts'
import { isBlobUrl } from '#base/urls.ts'

import { uploadLocalImage } from './uploadLocalImage.ts'

/** All documents of a phone's browser share some millions of characters. A photo takes one or two hundred thousand. */
const MAX_SIDE = 1000

const waitingWrites = new Set<{ document: string; key: string }>()

/** Gives what to store; nothing when the key has changed during the upload. */
export async function uploadForKey(
  document: string,
  key: string,
  picture: string,
): Promise<string | undefined> {
  const write = { document, key }
  waitingWrites.add(write)
  const stored = (await uploadLocalImage(picture)) ?? (await toLastingAddress(picture))
  return waitingWrites.delete(write) ? stored : undefined
}

/** To be called for every change of the key, or of the whole document. */
export function dropWaitingWrites(document: string, key?: string): void {
  for (const write of waitingWrites) {
    if (write.document !== document) continue
    if (key === undefined || write.key === key) waitingWrites.delete(write)
  }
}

/** Addresses of the page's own (`blob:`) end with the page: the picture itself takes their place. */
export const toLastingAddress = async (picture: string) =>
  // Videos and sounds can't be shrunk.
  isBlobUrl(picture) ? shrinkImage(picture, MAX_SIDE).catch(() => picture) : picture
