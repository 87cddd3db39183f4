import { wavFile } from '../../samples/wavFile.ts'
import type { Service } from './server.ts'

const SAMPLES_PER_SECOND = 16_000
const SYLLABLE_SECONDS = 0.19
/** All services stand still while a text is being recorded. */
const MAX_LENGTH = 1000

/** Hertz, by the number of the voice. */
const voices = new Map([
  [0, 230],
  [1, 125],
  [4, 320],
])

/** How the pitch moves in the four tones of Chinese, from the beginning of a syllable to its end. */
const tones: [number, number][] = [
  [1.15, 1.15],
  [0.95, 1.25],
  [0.95, 0.8],
  [1.3, 0.85],
]

/** Reads texts aloud. Nobody understands it, but one hears who speaks and how long the text is. */
export const speech: Service = ({ storage }) => {
  const spoken = storage.records<{ text: string; pitch: number }>('spoken texts')
  return {
    'POST /public-api/baidu-openapi/text2audio': ({ headers, json }) => {
      const { tex, per } = json() as { tex?: string | number; per?: number }
      const text = String(tex ?? '').trim()
      const pitch = voices.get(per ?? NaN)
      if (!text || !pitch) return {}
      const number = storage.newId('spoken texts')
      spoken.set(String(number), { text, pitch })
      return { audioUrl: `http://${headers.get('host')}/speech/${number}.wav` }
    },
    'GET /speech/:number.wav': ({ names }) => {
      const known = spoken.get(names.number ?? '')
      return known
        ? new Response(record(known.text, known.pitch), {
            headers: { 'content-type': 'audio/wav' },
          })
        : new Response(null, { status: 404 })
    },
  }
}

function record(text: string, pitch: number) {
  const length = Math.round(SYLLABLE_SECONDS * SAMPLES_PER_SECOND)
  const characters = Array.from(text).slice(0, MAX_LENGTH)
  const samples = new Float32Array(length * characters.length)
  let phase = 0
  characters.forEach((character, position) => {
    if (/[\s\p{P}]/u.test(character)) return
    const code = character.codePointAt(0)!
    const [from, to] = tones[code % tones.length]!
    // Each vowel is loud around a pitch of its own.
    const vowel = 350 + (code % 7) * 90
    for (let index = 0; index < length; index++) {
      const part = index / length
      const hertz = pitch * (from + (to - from) * part)
      phase += (2 * Math.PI * hertz) / SAMPLES_PER_SECOND
      let sum = 0
      for (let overtone = 1; overtone <= 12; overtone++) {
        const distance = (overtone * hertz - vowel) / 300
        sum += Math.sin(overtone * phase) / (overtone * (1 + distance ** 2))
      }
      samples[position * length + index] = sum * Math.sin(Math.PI * part) ** 0.6 * 0.35
    }
  })
  return wavFile(samples, SAMPLES_PER_SECOND)
}
