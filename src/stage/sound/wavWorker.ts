// The worker of wavRecorder.ts: it collects the samples, so that the page has no work with them.
import { encodeWav, joinBlocks } from './wavEncoder.ts'

export type WavWorkerMessage =
  | {
      command: 'init'
      config: { record_sample_rate: number; num_channels: number; target_sample_rate: number }
    }
  /** One block of samples for each channel. */
  | { command: 'record'; buffer: Float32Array[] }
  | { command: 'exportWAV'; mime_type: string }
  | { command: 'getBuffer' }
  | { command: 'clear' }

export type WavWorkerAnswer =
  | { command: 'exportWAV'; data: Blob }
  | { command: 'getBuffer'; data: Float32Array[] }

let recordedRate = 0
let targetRate = 0
let channels: Float32Array[][] = []

addEventListener('message', ({ data: message }: MessageEvent<WavWorkerMessage>) => {
  switch (message.command) {
    case 'init': {
      const { record_sample_rate, num_channels, target_sample_rate } = message.config
      recordedRate = record_sample_rate
      targetRate = target_sample_rate
      channels = Array.from({ length: num_channels }, () => [])
      return
    }
    case 'record':
      return channels.forEach((blocks, index) => blocks.push(message.buffer[index]!))
    case 'exportWAV': {
      const file = encodeWav(channels.map(joinBlocks), recordedRate, targetRate)
      const data = new Blob([file], { type: message.mime_type })
      return answer({ command: 'exportWAV', data })
    }
    case 'getBuffer':
      return answer({ command: 'getBuffer', data: channels.map(joinBlocks) })
    case 'clear':
      channels = channels.map(() => [])
  }
})

const answer = (message: WavWorkerAnswer) => postMessage(message)
