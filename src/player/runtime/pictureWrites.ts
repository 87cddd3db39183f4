// Documents keep public addresses of pictures. Until a picture that only this phone has is uploaded, the
// program may have changed its key again.
import { uploadLocalImage } from './uploadLocalImage.ts'

const waitingWrites = new Set<{ document: string; key: string }>()

/** Gives what to store; nothing when the key has changed during the upload. */
export async function uploadForKey(
  document: string,
  key: string,
  picture: string,
): Promise<string | undefined> {
  const write = { document, key }
  waitingWrites.add(write)
  const stored = (await uploadLocalImage(picture)) ?? picture
  return waitingWrites.delete(write) ? stored : undefined
}

/** For every change of the key, or of the whole document. */
export function dropWaitingWrites(document: string, key?: string): void {
  for (const write of waitingWrites) {
    if (write.document !== document) continue
    if (key === undefined || write.key === key) waitingWrites.delete(write)
  }
}
