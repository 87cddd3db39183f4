import { describeRequestFailure, httpClient } from '#base/httpClient.ts'
import { generateUuid } from '#base/ids.ts'
import { environmentConfig } from '#base/settings.ts'
import { cloudAuthHeaders } from '#services/cloudHeaders.ts'
import { AudioPlayer, isStillLoading } from '#stage/sound/audioPlayer.ts'
import { isInterrupted, loadSoundLibrary } from '#stage/sound/soundLibrary.ts'

/** The service's numbers. */
const TextToSpeechVoice: Record<string, number> = {
  SOUND_MAN: 1,
  SOUND_WOMAN: 0,
  SOUND_CHILD: 4,
}

/** A recording that takes longer to arrive isn't played any more. */
const LOAD_LIMIT_MS = 20_000
/** After a line has stood still all its texts come together: only the latest of them may be as late as this. */
const LATE_MS = 5000

let lastAsked = 0

/** The last text that the browser has held back, and no program waits for. */
let heldText: string | undefined

/** Has the text spoken. `over` is called at the end, or as soon as it's clear that nothing will be heard. */
export async function speak(voice: string, text: unknown, over?: () => void): Promise<void> {
  const asked = (lastAsked = Date.now())
  try {
    const [address] = await Promise.all([requestTextToSpeech(voice, text), loadSoundLibrary()])
    const isOvertaken = asked < lastAsked && Date.now() - asked > LATE_MS
    if (!address || isOvertaken || isInterrupted()) return over?.()
    const id = generateUuid()
    // Texts that follow each other would all be heard together at the first touch.
    const holdBack = () => {
      if (over) return AudioPlayer.stop(id)
      if (heldText) AudioPlayer.stop(heldText)
      heldText = id
    }
    AudioPlayer.play_url(address, over, over, id, over, holdBack)
    setTimeout(() => isStillLoading(id) && AudioPlayer.stop(id), LOAD_LIMIT_MS)
  } catch (failure) {
    console.error('text to speech error', describeRequestFailure(failure))
    over?.()
  }
}

/** Gives the address of a recording. */
async function requestTextToSpeech(voice: string, text: unknown): Promise<string | undefined> {
  const { data } = await httpClient.post<{ audioUrl?: string }>(
    `${environmentConfig.serverHost}/public-api/baidu-openapi/text2audio`,
    { tex: text, ctp: 1, vol: 9, per: TextToSpeechVoice[voice] },
    { headers: cloudAuthHeaders() },
  )
  return data.audioUrl
}
