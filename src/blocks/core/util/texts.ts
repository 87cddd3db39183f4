import { shortest_string_length } from './lists.ts'

function case_insensitive_compare(a: unknown, b: unknown): -1 | 0 | 1 {
  const [first, second] = [String(a).toLowerCase(), String(b).toLowerCase()]
  if (first === second) return 0
  return first < second ? -1 : 1
}
export const case_insensitive_equals = (a: unknown, b: unknown): boolean =>
  typeof a === 'string' && typeof b === 'string' && case_insensitive_compare(a, b) === 0

export const string_is_empty_or_whitespace = (text: string): boolean => !text.trim()

/** Cuts blanks off the ends of lines and all white space off the end; leading blanks stay. */
export const string_trim = (text: string): string => text.replace(/ +\n/g, '\n').trimEnd()

/** The length of what all texts begin with, in whole words with the blank behind them. */
export function common_word_prefix(texts: readonly string[]): number {
  const [first, ...others] = texts
  if (first === undefined) return 0
  if (others.length === 0) return first.length
  const shortest = shortest_string_length(texts)
  let word_end = 0
  for (let place = 0; place < shortest; place++) {
    if (others.some((text) => text[place] !== first[place])) return word_end
    if (first[place] === ' ') word_end = place + 1
  }
  return others.some((text) => (text[shortest] ?? ' ') !== ' ') ? word_end : shortest
}
export const common_word_suffix = (texts: readonly string[]): number =>
  common_word_prefix(texts.map((text) => text.split('').reverse().join('')))

/** Breaks lines that are longer than the width, into lines of much the same length. */
export const wrap = (text: string, width: number): string =>
  text
    .split('\n')
    .map((line) => (line.length > width ? wrap_line(line, width) : line))
    .join('\n')

function wrap_line(line: string, limit: number): string {
  const words = line.trim().split(/\s+/)
  const width = Math.max(limit, ...words.map((word) => word.length))
  let best = { text: line, score: -Infinity }
  for (let count = 1; ; count++) {
    const next = improve(words, spread(words.length, count), width)
    if (next.score <= best.score) return best.text
    best = next
  }
}

/** Says for each gap between words whether a line ends there. */
function spread(words: number, lines: number): boolean[] {
  const words_a_line = words / lines
  let used = 1
  return Array.from({ length: words - 1 }, (_, word) => {
    const isBreak = used < (word + 1.5) / words_a_line
    if (isBreak) used++
    return isBreak
  })
}

/** Moves one break by one word as long as that helps, and takes the best move each time. */
function improve(words: string[], breaks: boolean[], width: number) {
  const text = words.map((word, place) => word + gap_after(breaks[place])).join('')
  const score = score_of(text, width)
  let best = { text, score, breaks }
  let found: typeof best | undefined = best
  while (found) {
    const { breaks: from } = best
    found = undefined
    for (let place = 1; place < from.length; place++) {
      if (from[place] === from[place - 1]) continue
      const moved = from.slice()
      moved[place] = !from[place]
      moved[place - 1] = !from[place - 1]
      const candidate = words.map((word, gap) => word + gap_after(moved[gap])).join('')
      const result = score_of(candidate, width)
      if (result > (found ?? best).score) found = { text: candidate, score: result, breaks: moved }
    }
    if (found) best = found
  }
  return best
}

const gap_after = (isBreak: boolean | undefined) =>
  isBreak === undefined ? '' : isBreak ? '\n' : ' '

function score_of(text: string, width: number): number {
  const lines = text.split('\n')
  const lengths = lines.map((line) => line.length)
  const longest = Math.max(...lengths)
  let score = 0
  lines.forEach((line, place) => {
    score -= 2 * Math.abs(width - line.length) ** 1.5 + (longest - line.length) ** 1.5
    if (place === lines.length - 1) return
    if (/[.?!]$/.test(line)) score += width / 3
    else if (/[,;)\]}]$/.test(line)) score += width / 4
  })
  const [last = 0, before = 0] = lengths.reverse()
  return lines.length > 1 && last <= before ? score + 0.5 : score
}
