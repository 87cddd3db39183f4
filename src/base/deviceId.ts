import { generateUuid } from './ids.ts'
import { readStoredText, writeStoredText } from './storage.ts'

const KEY = '__device_id'

/** Tells this installation from others. It is made once and never changes. */
export function getDeviceId(): string {
  const known = readStoredText(KEY)
  if (known) return known
  const id = generateUuid()
  writeStoredText(KEY, id)
  return id
}
