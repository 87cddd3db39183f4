interface Change {
  start: number
  end: number
  text: string
}

/** Makes what two people have changed in one text, unless they have changed the same place. */
export function mergeTexts(before: string, mine: string, theirs: string): string | undefined {
  const changes = [findChange(before, mine), findChange(before, theirs)]
  const [first, last] = changes.sort((a, b) => a.start - b.start) as [Change, Change]
  if (first.end >= last.start) return undefined
  const between = before.slice(first.end, last.start)
  return before.slice(0, first.start) + first.text + between + last.text + before.slice(last.end)
}

function findChange(before: string, after: string): Change {
  const shorter = Math.min(before.length, after.length)
  let start = 0
  while (start < shorter && before[start] === after[start]) start++
  let kept = 0
  while (kept < shorter - start && before.at(-1 - kept) === after.at(-1 - kept)) kept++
  return { start, end: before.length - kept, text: after.slice(start, after.length - kept) }
}
