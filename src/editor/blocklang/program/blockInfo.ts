// Comments that tell which block a piece of program comes from.

/** Lines count from 1, columns from 0. */
interface TextPosition {
  line: number
  column: number
}

export function tagWithBlockInfo(code: string, info: Readonly<Record<string, string>>): string {
  const pairs = Object.entries(info).map(([key, value]) => `${key}=${value}`)
  return `/* ${pairs.join(';')} */ ${code}`
}

/** Reads the comment at the position or before it; without a position, the one that opens the text. */
export function parseBlockInfoComment(
  text: string,
  { line, column }: TextPosition = { line: 1, column: 0 },
): Map<string, string> {
  let lineStart = 0
  for (let next = 1; next < line && lineStart >= 0 && lineStart < text.length; next++) {
    lineStart = text.indexOf('\n', lineStart + 1)
  }
  // A comment that begins right at the position counts.
  const last = Math.min(lineStart + column + 2, text.length - 1)
  const start = text.lastIndexOf('/*', last - 1)
  const comment = start < 0 ? undefined : /\/\* ([^/*]*) \*\//.exec(text.slice(start))?.[1]
  const info = new Map<string, string>()
  for (const pair of comment?.split(';') ?? []) {
    const [key, value] = pair.split('=')
    if (key && value) info.set(key, value)
  }
  return info
}
