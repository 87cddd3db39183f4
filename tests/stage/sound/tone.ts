import { wavFile } from '../../../samples/wavFile.ts'

const SAMPLES_PER_SECOND = 8000

/** The address of a sound file. */
export function tone(seconds: number): string {
  const samples = Array.from(
    { length: seconds * SAMPLES_PER_SECOND },
    (_, at) => Math.sin(at / 3) / 4,
  )
  return URL.createObjectURL(
    new Blob([wavFile(samples, SAMPLES_PER_SECOND)], { type: 'audio/wav' }),
  )
}
