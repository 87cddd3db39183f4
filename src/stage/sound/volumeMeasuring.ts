// Tells one listener how loud it is around the microphone, about 43 times a second.
import {
  canRecord,
  listenToMicrophone,
  type Microphone,
  releaseStream,
  requestMicrophone,
} from '#base/microphone.ts'

import { stopWithAllAudio } from './audioPlayer.ts'
import { getPlatformKind } from './platformKind.ts'
import { raiseSoundNotice } from './soundNotices.ts'
import { soundSettings } from './soundSettings.ts'

const BLOCK_LENGTH = 1024

/** Each measurement has a context of its own: an answer that finds another one has come too late. */
let context: AudioContext | undefined
let microphone: Microphone | undefined
let isRunning = false

/** Doesn't wait for the user's permission. Volumes are whole numbers from 0 to 255. */
// oxlint-disable-next-line typescript/require-await -- callers wait for it
export async function start_volume_measuring(callback?: (volume: number) => void): Promise<void> {
  const own = (context ??= new AudioContext())
  stopWithAllAudio(stop_volume_measuring)
  if (!callback) return
  if (isRunning) {
    if (soundSettings.development) console.warn('Volume measurement is already running.')
    return
  }
  isRunning = true
  if (!canRecord()) return tellUnsupported()
  requestMicrophone().then((stream) => {
    if (context !== own) return releaseStream(stream)
    microphone = listenToMicrophone(stream, own)
    measure(microphone, (volume) => context === own && callback(volume))
  }, tellRefusal)
}

/** Rejects when the browser can't close what it had opened. */
export async function stop_volume_measuring(): Promise<void> {
  const stopped = microphone ?? context
  isRunning = false
  microphone = undefined
  context = undefined
  await stopped?.close()
}

function measure({ context, source }: Microphone, callback: (volume: number) => void): void {
  const analyser = new AnalyserNode(context, { fftSize: 1024, smoothingTimeConstant: 0.5 })
  const blocks = context.createScriptProcessor(BLOCK_LENGTH, 1, 1)
  blocks.addEventListener('audioprocess', () => {
    const magnitudes = new Uint8Array(analyser.frequencyBinCount)
    analyser.getByteFrequencyData(magnitudes)
    const sum = magnitudes.reduce((total, magnitude) => total + magnitude, 0)
    callback(Math.round(sum / magnitudes.length))
  })
  source.connect(analyser)
  source.connect(blocks)
  blocks.connect(context.destination)
}

function tellRefusal({ name }: Error): void {
  if (soundSettings.development) console.log(name)
  raiseSoundNotice('notice', noticeOfRefusal(name))
}

function noticeOfRefusal(name: string): string {
  switch (name) {
    case 'PermissionDeniedError':
    case 'NotAllowedError':
      return `voice_detection/${getPlatformKind()}_permission_error`
    case 'DevicesNotFoundError':
    case 'NotFoundError':
      return 'voice_detection/not_found_error'
    default:
      return name
  }
}

function tellUnsupported(): void {
  if (soundSettings.development) console.log('Browser not support getUserMedia.')
  raiseSoundNotice('notice', `voice_detection/${reasonOfLack(navigator.userAgent)}`)
}

function reasonOfLack(userAgent: string): string {
  if (userAgent.includes('MicroMessenger')) return 'ios_wechat_error'
  // Tablets don't name their system's version, and count as old.
  const [, version = 0] = /cpu iphone os (\d+).*? like mac os/i.exec(userAgent) ?? []
  const isOld = /iPhone|iPad/.test(userAgent) && Number(version) < 11
  return isOld ? 'ios_version_error' : 'no_supported_error'
}
