import { environmentConfig } from '#base/settings.ts'
import type { PublishedWork } from '#work/records.ts'

import { readJson } from '../readJson.ts'

/** The work that the page's address names, if somebody has published it. */
export async function loadPublishedWork(): Promise<PublishedWork | undefined> {
  const [workId] = location.pathname.split('/').slice(-1)
  const address = `${environmentConfig.serverHost}/velamin/web/work/${workId}/load`
  const { data } = (await readJson(address)) as { data: { kzbc_url: string } | null }
  return data?.kzbc_url ? ((await readJson(data.kzbc_url)) as PublishedWork) : undefined
}
