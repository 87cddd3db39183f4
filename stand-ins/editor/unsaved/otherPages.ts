// Pages that are open keep their unsaved works themselves. The browser's locks would tell of them, but not on plain
// http.
import { delay } from '#base/timing.ts'

import { ownPageId } from './unsavedWorks.ts'

const QUESTION = 'which?'
/** A page that is busy needs a moment. */
const ANSWER_MS = 500

const otherPages = new Set<string>()
let channel: BroadcastChannel | undefined

export function answerOtherPages(): void {
  // Safari has learnt it late. There a work may be offered while its page is open.
  if (!('BroadcastChannel' in window)) return
  channel = new BroadcastChannel('unsavedWorks')
  channel.onmessage = ({ data }: MessageEvent<string>) => {
    if (data === QUESTION) channel!.postMessage(ownPageId)
    else otherPages.add(data)
  }
}

/** By the ids under which they keep their works. */
export async function findOtherPages(): Promise<ReadonlySet<string>> {
  otherPages.clear()
  channel?.postMessage(QUESTION)
  await delay(ANSWER_MS)
  return otherPages
}
