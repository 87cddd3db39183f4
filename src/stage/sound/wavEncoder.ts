const HEADER_LENGTH = 44

/** A file of 16-bit samples, from samples between -1 and 1 of each channel. */
export function encodeWav(
  channels: readonly Float32Array[],
  recordedRate: number,
  targetRate: number,
): ArrayBuffer {
  // What wasn't recorded can't be added.
  const rate = Math.min(recordedRate, targetRate)
  const samples = interleave(channels.map((channel) => resample(channel, recordedRate / rate)))
  const dataLength = 2 * samples.length
  const blockLength = 2 * channels.length
  const file = new DataView(new ArrayBuffer(HEADER_LENGTH + dataLength))
  writeText(file, 0, 'RIFF')
  file.setUint32(4, 36 + dataLength, true)
  writeText(file, 8, 'WAVEfmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, channels.length, true)
  file.setUint32(24, rate, true)
  file.setUint32(28, rate * blockLength, true)
  file.setUint16(32, blockLength, true)
  file.setUint16(34, 16, true)
  writeText(file, 36, 'data')
  file.setUint32(40, dataLength, true)
  samples.forEach((sample, index) => {
    const level = Math.max(-1, Math.min(1, sample))
    file.setInt16(HEADER_LENGTH + 2 * index, level * (level < 0 ? 32768 : 32767), true)
  })
  return file.buffer
}

export function joinBlocks(blocks: readonly Float32Array[]): Float32Array {
  const joined = new Float32Array(blocks.reduce((length, block) => length + block.length, 0))
  let at = 0
  for (const block of blocks) {
    joined.set(block, at)
    at += block.length
  }
  return joined
}

/** Each new sample is the mean of those that it replaces. */
function resample(samples: Float32Array, ratio: number): Float32Array {
  if (ratio === 1) return samples
  let start = 0
  return new Float32Array(Math.round(samples.length / ratio)).map((_, index) => {
    const window = samples.subarray(start, Math.round((index + 1) * ratio))
    start += window.length
    return window.reduce((sum, sample) => sum + sample, 0) / (window.length || 1)
  })
}

function interleave(channels: readonly Float32Array[]): Float32Array {
  const [first = new Float32Array()] = channels
  const samples = new Float32Array(first.length * channels.length)
  channels.forEach((channel, place) =>
    channel.forEach((sample, frame) => {
      samples[frame * channels.length + place] = sample
    }),
  )
  return samples
}

function writeText(file: DataView, at: number, text: string): void {
  for (let index = 0; index < text.length; index++) {
    file.setUint8(at + index, text.charCodeAt(index))
  }
}
