import { expect, test } from 'vitest'

import { encodeWav } from '#stage/sound/wavEncoder.ts'

const read = (file: ArrayBuffer) => {
  const view = new DataView(file)
  return {
    texts: [0, 8, 12, 36].map((at) => String.fromCharCode(...new Uint8Array(file, at, 4))),
    fileLength: view.getUint32(4, true) + 8,
    channels: view.getUint16(22, true),
    rate: view.getUint32(24, true),
    bytesPerSecond: view.getUint32(28, true),
    samples: [...new Int16Array(file, 44)],
  }
}

const cases: {
  name: string
  channels: number[][]
  rates: [recorded: number, asked: number]
  expected: { channels: number; rate: number; samples: number[] }
}[] = [
  {
    name: 'samples beyond the limits are cut off',
    channels: [[0, 1, -1, 1.5, -1.5]],
    rates: [44100, 44100],
    expected: { channels: 1, rate: 44100, samples: [0, 32767, -32768, 32767, -32768] },
  },
  {
    name: 'the left stays on the left when there are fewer samples',
    channels: [
      [1, 1, 1, 1, 1, 1],
      [0, 0, 0, 0, 0, 0],
    ],
    rates: [48000, 32000],
    expected: { channels: 2, rate: 32000, samples: [32767, 0, 32767, 0, 32767, 0, 32767, 0] },
  },
  {
    name: 'a lower rate than asked for stays',
    channels: [[1], [0], [-1]],
    rates: [16000, 44100],
    expected: { channels: 3, rate: 16000, samples: [32767, 0, -32768] },
  },
]

test.each(cases)('$name', ({ channels, rates, expected }) => {
  const [recorded, asked] = rates
  const blocks = channels.map((samples) => new Float32Array(samples))
  const file = encodeWav(blocks, recorded, asked)
  expect(read(file)).toEqual({
    texts: ['RIFF', 'WAVE', 'fmt ', 'data'],
    fileLength: file.byteLength,
    bytesPerSecond: expected.rate * expected.channels * 2,
    ...expected,
  })
})
