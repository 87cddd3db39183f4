import { soundSettings } from './soundSettings.ts'
// oxlint-disable-next-line import/default -- the bundler makes it
import WavWorker from './wavWorker.ts?worker&inline'
import type { WavWorkerAnswer, WavWorkerMessage } from './wavWorker.ts'

type ExportCallback = (file: Blob) => void
type BufferCallback = (channels: Float32Array[]) => void

interface WavRecorderConfig {
  /** Frames of each block. */
  buffer_len: number
  num_channels: number
  /** Of the file. */
  sample_rate: number
  mime_type: string
  /** Takes what is exported without a callback of its own. */
  callback?: ExportCallback
}

const DEFAULT_CONFIG: WavRecorderConfig = {
  buffer_len: 4096,
  num_channels: 2,
  sample_rate: 44100,
  mime_type: 'audio/wav',
}

/** Records a node of the audio graph as it is, for a file without losses. */
export class WavRecorder {
  readonly #config: WavRecorderConfig
  readonly #worker = new WavWorker()
  readonly #exports: ExportCallback[] = []
  readonly #buffers: BufferCallback[] = []
  #state: 'inactive' | 'recording' = 'inactive'

  /** A rate or a number of channels of 0 counts as none. */
  constructor(source: AudioNode, config: Partial<WavRecorderConfig> = {}) {
    this.#config = {
      ...DEFAULT_CONFIG,
      ...config,
      num_channels: config.num_channels || DEFAULT_CONFIG.num_channels,
      sample_rate: config.sample_rate || DEFAULT_CONFIG.sample_rate,
    }
    const { buffer_len, num_channels, sample_rate } = this.#config
    const { context } = source
    const blocks = (context as AudioContext).createScriptProcessor(
      ...[buffer_len, num_channels, num_channels],
    )
    blocks.addEventListener('audioprocess', ({ inputBuffer }) => this.#take(inputBuffer))
    source.connect(blocks)
    blocks.connect(context.destination)
    this.#worker.addEventListener('message', this.#onAnswer)
    this.#send({
      command: 'init',
      config: {
        record_sample_rate: context.sampleRate,
        num_channels,
        target_sample_rate: sample_rate,
      },
    })
  }

  get state(): 'inactive' | 'recording' {
    return this.#state
  }

  start(): void {
    this.clear()
    this.record()
  }

  /** Goes on with what was recorded before. */
  record(): void {
    this.#state = 'recording'
  }

  stop(callback?: ExportCallback): void {
    this.#state = 'inactive'
    this.export_wav(callback)
  }

  clear(): void {
    this.#send({ command: 'clear' })
  }

  /** The samples of each channel. */
  getBuffer(callback?: BufferCallback): void {
    this.#buffers.push(callback ?? (this.#config.callback as BufferCallback | undefined) ?? fail())
    this.#send({ command: 'getBuffer' })
  }

  export_wav(callback?: ExportCallback, mime_type = this.#config.mime_type): void {
    this.#exports.push(callback ?? this.#config.callback ?? fail())
    this.#send({ command: 'exportWAV', mime_type })
  }

  /** Nothing is answered after this. */
  destroy(): void {
    this.#worker.terminate()
  }

  /** The node uses its buffers again, so the samples are copied. */
  #take(block: AudioBuffer): void {
    if (this.#state !== 'recording') return
    const buffer = Array.from({ length: block.numberOfChannels }, (_, channel) =>
      block.getChannelData(channel).slice(),
    )
    this.#send({ command: 'record', buffer })
  }

  #send(message: WavWorkerMessage): void {
    this.#worker.postMessage(message)
  }

  /** The newest question gets the first answer. */
  readonly #onAnswer = ({ data: answer }: MessageEvent<WavWorkerAnswer>) => {
    if (soundSettings.development) console.log('WAV Recorder onmessage:', answer)
    if (answer.command === 'exportWAV') this.#exports.pop()?.(answer.data)
    else this.#buffers.pop()?.(answer.data)
  }
}

function fail(): never {
  throw new Error('Callback not set')
}
