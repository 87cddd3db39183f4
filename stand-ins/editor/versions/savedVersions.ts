import { environmentConfig } from '#base/settings.ts'

import { readJson } from '../../readJson.ts'

/** A work as it is saved, or as it was. */
export interface SavedVersion {
  id: string
  name: string
  preview_url: string
  /** Where its file is. */
  kzb_url: string
  saved_at: number
}

/** Latest first. */
export const listWorks = (): Promise<SavedVersion[]> => listVersions('list')
export const listVersionsOf = (workId: string): Promise<SavedVersion[]> =>
  listVersions(`${workId}/archives`)

async function listVersions(path: string): Promise<SavedVersion[]> {
  const address = `${environmentConfig.serverHost}/velamin/web/work/${path}`
  const { data } = (await readJson(address)) as { data: SavedVersion[] }
  return data
}
