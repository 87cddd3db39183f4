// Open pages tell each other which unsaved works are in their hands. The browser's locks would do, but not on plain
// http.
import { delay } from '#base/timing.ts'

import { ownPageId } from './unsavedWorks.ts'

const QUESTION = 'which?'
/** A page that is busy needs a moment. */
const ANSWER_MS = 500

/** The pages that have written them: a lost work is also in the hands of whoever is offered it. */
export const worksHere = new Set([ownPageId])
const worksElsewhere = new Set<string>()
let channel: BroadcastChannel | undefined

export function answerOtherPages(): void {
  // Safari has learnt it late. There a work may be offered while its page is open.
  if (!('BroadcastChannel' in window)) return
  channel = new BroadcastChannel('unsavedWorks')
  channel.onmessage = ({ data }: MessageEvent<string>) => {
    if (data === QUESTION) for (const pageId of worksHere) channel!.postMessage(pageId)
    else worksElsewhere.add(data)
  }
}

export async function findWorksElsewhere(): Promise<ReadonlySet<string>> {
  worksElsewhere.clear()
  channel?.postMessage(QUESTION)
  await delay(ANSWER_MS)
  return worksElsewhere
}
