// By its signature the cloud services tell a request of the player from others, and when it was made.
import { httpClient } from '#base/httpClient.ts'
import { environmentConfig, settings } from '#base/settings.ts'

import { cloudAddress, readReply } from './cloudReplies.ts'

export interface RequestSignature {
  sign: string
  /** In seconds, by the clock of the services. */
  timestamp: number
}

/** By how many seconds the clock of the services is ahead of the phone's. */
let clockOffset = 0
let isClockKnown = false

let latest: Promise<unknown> | undefined

/** Done in the order of the calls: requests that change the same thing must not overtake each other. */
export function signRequest(signedText: string): Promise<RequestSignature> {
  const clock = isClockKnown ? undefined : syncServerTime()
  const signature = Promise.allSettled([latest, clock]).then(async () => {
    await clock
    return sign(signedText)
  })
  latest = signature
  return signature
}

/** The service makes the same text from the request that it gets. */
async function sign(signedText: string): Promise<RequestSignature> {
  const { sha256Hex } = await import('./sha256.ts')
  const timestamp = phoneTime() + clockOffset
  const digest = sha256Hex(settings.signingKey + timestamp + signedText)
  return { sign: digest.toUpperCase(), timestamp }
}

async function syncServerTime(): Promise<void> {
  const address = cloudAddress(environmentConfig, '/clouddb/currentTime')
  const { code, data } = readReply<number>(await httpClient.get(address))
  if (code !== 200) return
  clockOffset = data! - phoneTime()
  isClockKnown = true
}

const phoneTime = () => Math.round(Date.now() / 1000)
