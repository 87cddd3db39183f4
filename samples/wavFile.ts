/** A sound file of one channel. Samples go from -1 to 1. */
export function wavFile(
  samples: ArrayLike<number>,
  samplesPerSecond: number,
): Uint8Array<ArrayBuffer> {
  const length = samples.length * 2
  const file = new DataView(new ArrayBuffer(44 + length))
  const write = (at: number, text: string) =>
    new TextEncoder().encode(text).forEach((byte, index) => file.setUint8(at + index, byte))
  write(0, 'RIFF')
  file.setUint32(4, 36 + length, true)
  write(8, 'WAVEfmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, 1, true)
  file.setUint32(24, samplesPerSecond, true)
  file.setUint32(28, samplesPerSecond * 2, true)
  file.setUint16(32, 2, true)
  file.setUint16(34, 16, true)
  write(36, 'data')
  file.setUint32(40, length, true)
  for (let index = 0; index < samples.length; index++) {
    file.setInt16(44 + index * 2, samples[index]! * 32767, true)
  }
  return new Uint8Array(file.buffer)
}
