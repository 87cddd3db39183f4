/*
 * Publishes a work in one of two ways, which differ in the last part of the address and in the
 * fields sent. Both go through publish, which throws when the service refuses.
 */
import { httpClient } from '#base/httpClient.ts'
import { type CloudResponse, readReply } from '#services/cloudReplies.ts'

import { refusal, serviceAddress } from './requests.ts'

interface PublishedWork {
  workId: string
  name: string
  description: string
  /** How one plays it. */
  operation: string
  coverUrl: string
  /** The packaged work. */
  kzbcUrl: string
  playerUrl: string
}

/** On the community's pages. */
export const publishWork = (work: PublishedWork): Promise<CloudResponse> =>
  publish(work.workId, 'publish', {
    name: work.name,
    description: work.description,
    operation: work.operation,
    cover_url: work.coverUrl,
    kzbc_url: work.kzbcUrl,
    player_url: work.playerUrl,
  })

/** As a page of its own. */
export async function publishWorkToH5(workId: string, kzbcUrl: string): Promise<void> {
  // Waits for the reply so that a refusal reaches the caller, then drops its content.
  await publish(workId, 'publish_h5', { kzbc_url: kzbcUrl })
}

async function publish(workId: string, how: string, body: object): Promise<CloudResponse> {
  const address = serviceAddress(`/web/work/${encodeURIComponent(workId)}/${how}`)
  const reply = readReply(await httpClient.put(address, body))
  // A reply without a code counts as accepted; one with a code must have 200.
  if ((reply.code ?? 200) !== 200) throw refusal(reply)
  return reply
}
