/** The address of a sound file: 8000 samples a second, 16 bits, one channel. */
export function tone(seconds: number): string {
  const length = Math.round(seconds * 8000) * 2
  const file = new DataView(new ArrayBuffer(44 + length))
  const write = (at: number, text: string) =>
    [...text].forEach((letter, index) => file.setUint8(at + index, letter.charCodeAt(0)))
  write(0, 'RIFF')
  file.setUint32(4, 36 + length, true)
  write(8, 'WAVEfmt ')
  file.setUint32(16, 16, true)
  file.setUint16(20, 1, true)
  file.setUint16(22, 1, true)
  file.setUint32(24, 8000, true)
  file.setUint32(28, 16000, true)
  file.setUint16(32, 2, true)
  file.setUint16(34, 16, true)
  write(36, 'data')
  file.setUint32(40, length, true)
  for (let at = 0; at < length; at += 2) file.setInt16(44 + at, Math.sin(at / 6) * 8000, true)
  return URL.createObjectURL(new Blob([file], { type: 'audio/wav' }))
}
