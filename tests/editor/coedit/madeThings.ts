/** By id, each with what it goes with. */
type Things = ReadonlyMap<string, string[]>

/** Follows what people make and remove, to find out whether anything gets lost. */
export function followThings() {
  const made = new Map<string, string[]>()
  const removed = new Set<string>()
  return {
    note(before: Things, after: Things): void {
      for (const [id, holders] of after) if (!before.has(id)) made.set(id, holders)
      for (const id of before.keys()) if (!after.has(id)) removed.add(id)
    },
    /** Things that aren't kept, though nobody has removed them, nor what they go with. */
    listMissing: (isKept: (id: string) => boolean) =>
      [...made].filter(
        ([id, holders]) => !isKept(id) && ![id, ...holders].some((holder) => removed.has(holder)),
      ),
  }
}
