// Short sounds for samples, made of tones.
import { wavFile } from '../wavFile.ts'

const SAMPLES_PER_SECOND = 11_025

interface Tone {
  hertz: number
  /** In seconds. */
  at: number
  length: number
  /** 1 is a pure tone, less adds the rustle of wood. */
  purity?: number
}

/** The address of a sound in which each tone fades like that of a plucked string. */
export function tones(...list: Tone[]): string {
  const seconds = Math.max(...list.map(({ at, length }) => at + length))
  const samples = new Float32Array(Math.ceil(seconds * SAMPLES_PER_SECOND))
  for (const { hertz, at, length, purity = 1 } of list) {
    const start = Math.round(at * SAMPLES_PER_SECOND)
    const end = Math.min(samples.length, start + length * SAMPLES_PER_SECOND)
    for (let index = start; index < end; index++) {
      const time = (index - start) / SAMPLES_PER_SECOND
      const wave = Math.sin(2 * Math.PI * hertz * time)
      const loudness = 0.3 * Math.exp((-5 * time) / length) * Math.min(1, time * 400)
      samples[index]! += loudness * (purity * wave + (1 - purity) * rustle(index))
    }
  }
  const file = Buffer.from(wavFile(samples, SAMPLES_PER_SECOND))
  return `data:audio/wav;base64,${file.toString('base64')}`
}

/** Always the same, so that the packaged works don't change from one run to the next. */
const rustle = (index: number) => {
  const value = Math.sin(index * 12.9898) * 43758.5453
  return (value - Math.floor(value)) * 2 - 1
}
