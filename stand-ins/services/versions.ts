// How a work was at each save, and before somebody went back to an earlier version.
import type { Doc } from 'ot-json1'

import { settings } from '../../src/base/settings.ts'
import type { Storage } from './storage.ts'

export interface Version {
  name: string
  preview_url: string
  /** The saved project. */
  kzb_url: string
  saved_at: number
}

/** Numbered from 1: by the numbers the latest is known, whatever the clock says. */
export function openVersions(storage: Storage) {
  const records = storage.records<Version & { work_id: string }>('archives')
  const add = (work_id: string, work: Version) =>
    records.set(String(storage.newId('archives')), { work_id, ...pickVersion(work) })
  return { get: records.get, entries: records.entries, add }
}

/** Without all else that the record of a work has. */
export const pickVersion = ({ name, preview_url, kzb_url, saved_at }: Version): Version => ({
  name,
  preview_url,
  kzb_url,
  saved_at,
})

/** For documents that nobody has saved. They look like the last save of their work. */
export function openVersionKeeper(storage: Storage) {
  const works = storage.records<Version>('works')
  const files = storage.files('files')
  const types = storage.records<string>('file types')
  const versions = openVersions(storage)
  return (workId: string, doc: Doc): void => {
    const work = works.get(workId)
    if (!work) return
    const key = `tovi/shared${storage.newId('kept documents')}.json`
    types.set(key, 'application/json')
    files.set(key, Buffer.from(JSON.stringify(doc)))
    const kzb_url = settings.lastingFileBase + key
    versions.add(workId, { ...work, kzb_url, saved_at: Date.now() })
  }
}
