import {
  canRecord,
  listenToMicrophone,
  releaseStream,
  requestMicrophone,
} from '#base/microphone.ts'

import { getPlatformKind } from './platformKind.ts'
import { raiseSoundNotice } from './soundNotices.ts'
import { soundSettings } from './soundSettings.ts'
import { WavRecorder } from './wavRecorder.ts'

type Recorder = MediaRecorder | WavRecorder

interface SoundRecorderOptions {
  /** Takes each finished recording. */
  on_stop?: (audio: Blob) => void
  /** With a rate or a number of channels it records a WAV file. */
  sample_rate?: number
  num_channels?: number
}

/** Records the microphone into one audio file at a time. */
export class SoundRecorder {
  on_stop: SoundRecorderOptions['on_stop']
  sample_rate = 0
  num_channels = 0
  #recorder: Recorder | undefined
  /** Stopped ones, whose files are still to come. */
  readonly #stopped = new Set<Recorder>()
  /** Gives back what the recorder uses. */
  #release: (() => Promise<void>) | undefined
  /** Waits for the user's permission. */
  #preparation: Promise<Recorder | undefined> | undefined

  constructor(options: SoundRecorderOptions = {}) {
    Object.assign(this, options)
  }

  /** Gives no recorder when the recording was stopped meanwhile. */
  init(audio: boolean | MediaTrackConstraints = true): Promise<Recorder | undefined> {
    if (this.#recorder) return Promise.resolve(this.#recorder)
    if (this.#preparation) return this.#preparation
    const preparation = this.#request(audio).then((stream) => {
      if (this.#preparation === preparation) return this.create_recorder(stream)
      releaseStream(stream)
      return undefined
    })
    this.#preparation = preparation
    const end = () => {
      if (this.#preparation === preparation) this.#preparation = undefined
    }
    preparation.then(end, end)
    return preparation
  }

  create_recorder(stream: MediaStream): Recorder {
    const { sample_rate, num_channels } = this
    if (!('MediaRecorder' in window) || sample_rate || num_channels) {
      if (soundSettings.development) console.log('Use fallback recorder.')
      return this.create_fallback_recorder(stream)
    }
    const isWebm = MediaRecorder.isTypeSupported('audio/webm')
    const recorder = new MediaRecorder(stream, isWebm ? { mimeType: 'audio/webm' } : {})
    const chunks: Blob[] = []
    const release = async () => releaseStream(stream)
    recorder.addEventListener('dataavailable', ({ data }) => chunks.push(data))
    recorder.addEventListener('stop', () =>
      this.#deliver(recorder, release, new Blob(chunks, { type: recorder.mimeType })),
    )
    return this.#keep(recorder, release)
  }

  create_fallback_recorder(stream: MediaStream): Recorder {
    const { sample_rate, num_channels } = this
    const microphone = listenToMicrophone(stream)
    const recorder = new WavRecorder(microphone.source, {
      sample_rate,
      num_channels,
      callback: (audio) => this.#deliver(recorder, release, audio),
    })
    const release = () => {
      recorder.destroy()
      return microphone.close()
    }
    return this.#keep(recorder, release)
  }

  /** Rejects when there is no microphone to be had; the user has been told then. */
  async start_recording(): Promise<void> {
    const recorder = await this.init()
    if (!recorder) console.warn('Recorder not prepared.')
    else if (recorder.state === 'inactive') recorder.start()
  }

  stop_recording(): void {
    const recorder = this.#recorder
    if (!recorder && !this.#preparation) return console.warn('You are not recording.')
    if (recorder?.state !== 'recording') return this.remove_recorder()
    // The recording's file comes later, and the next recording may begin before that.
    this.#recorder = undefined
    this.#release = undefined
    this.#stopped.add(recorder)
    recorder.stop()
  }

  check_failed({ name }: Error): void {
    if (soundSettings.development) console.log(name)
    this.recorder_noticer(noticeOfFailure(name))
  }

  recorder_noticer(key: string): void {
    raiseSoundNotice('error', key)
  }

  if_recorder_work(): boolean {
    return this.#recorder !== undefined
  }

  is_recording(): boolean | undefined {
    return this.#recorder && this.#recorder.state === 'recording'
  }

  /** Gives the microphone back. */
  async dispose(): Promise<void> {
    const release = this.#release
    this.#release = undefined
    await release?.()
  }

  /** The present recording is lost. */
  remove_recorder(): void {
    this.#preparation = undefined
    this.#recorder = undefined
    void this.dispose()
  }

  async #request(audio: boolean | MediaTrackConstraints): Promise<MediaStream> {
    if (!canRecord()) {
      const lack = getPlatformKind() === 'pc' ? 'browser_not_support' : 'permission_error'
      this.recorder_noticer(`record_error/${getPlatformKind()}_${lack}`)
      throw new ReferenceError('Browser not supported.')
    }
    try {
      return await requestMicrophone(audio)
    } catch (error) {
      this.check_failed(error as Error)
      throw error
    }
  }

  #keep(recorder: Recorder, release: () => Promise<void>): Recorder {
    this.#recorder = recorder
    this.#release = release
    return recorder
  }

  /** A microphone that is pulled out ends the recording, too. */
  #deliver(recorder: Recorder, release: () => Promise<void>, audio: Blob): void {
    if (this.#recorder === recorder) this.remove_recorder()
    else if (this.#stopped.delete(recorder)) void release()
    else return
    if (soundSettings.development) console.log('Stop Recording: Disposed')
    this.on_stop?.(audio)
  }
}

function noticeOfFailure(name: string): string {
  switch (name) {
    case 'DevicesNotFoundError':
    case 'NotFoundError':
      return 'record_error/device_error'
    case 'PermissionDeniedError':
    case 'PermissionDismissedError':
    case 'NotAllowedError':
      return `record_error/${getPlatformKind()}_permission_error`
    default:
      return `record_error/${getPlatformKind()}_other_case`
  }
}
