/** The distinct items of the first list that the second lacks, in their order. */
export function setDifference<T>(first: readonly T[], second: readonly T[]): T[] {
  const excluded = new Set(second)
  return [...new Set(first)].filter((item) => !excluded.has(item))
}
