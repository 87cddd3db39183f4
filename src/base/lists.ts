/** The distinct items of the first list that the second lacks, in their order. */
export function setDifference<T>(first: readonly T[], second: readonly T[]): T[] {
  const excluded = new Set(second)
  return [...new Set(first)].filter((item) => !excluded.has(item))
}

/** In the order in which the groups begin. */
export function groupBy<T>(items: readonly T[], keyOf: (item: T) => string): Record<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const item of items) {
    const key = keyOf(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return Object.fromEntries(groups)
}
