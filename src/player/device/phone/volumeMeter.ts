import { listenToMicrophone, requestMicrophone } from '#base/microphone.ts'

/** How loud it is around the phone. */
export interface VolumeMeter {
  /** From -160, silence, to 0. */
  readonly level: number
  /** Gives the microphone back. */
  stop(): void
}

const MEASURING_PERIOD_MS = 50
const SILENCE = -160

/** Nothing when the user or the device refuses the microphone. */
export async function openVolumeMeter(): Promise<VolumeMeter | undefined> {
  try {
    const isAllowed = (await window.permissionHandler?.handleRequest('RECORD_AUDIO')) ?? true
    if (!isAllowed) return undefined
    return measure(await requestMicrophone())
  } catch (failure) {
    console.error('microphone error', failure)
    return undefined
  }
}

function measure(stream: MediaStream): VolumeMeter {
  const microphone = listenToMicrophone(stream)
  const analyser = new AnalyserNode(microphone.context, { fftSize: 256 })
  microphone.source.connect(analyser)
  const magnitudes = new Uint8Array(analyser.frequencyBinCount)
  let level = SILENCE
  const timer = setInterval(() => {
    analyser.getByteFrequencyData(magnitudes)
    level = levelOf(magnitudes)
  }, MEASURING_PERIOD_MS)
  return {
    get level() {
      return level
    },
    stop() {
      clearInterval(timer)
      void microphone.close()
    },
  }
}

/** Loudness of frequency magnitudes from 0 to 255. */
function levelOf(magnitudes: Uint8Array): number {
  const squares = magnitudes.reduce((sum, magnitude) => sum + magnitude ** 2, 0)
  const mean = Math.sqrt(squares / magnitudes.length)
  const rise = mean === 0 ? 0 : (mean / 255) * -SILENCE * Math.log10(mean)
  return Math.min(0, Math.max(SILENCE, SILENCE + Math.round(rise)))
}
