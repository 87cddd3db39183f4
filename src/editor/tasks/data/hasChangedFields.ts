/** Looks at the first record's fields alone: what only the second one has doesn't count. */
export const hasChangedFields = (
  before: Readonly<Record<string, unknown>>,
  after: Readonly<Record<string, unknown>>,
): boolean => Object.entries(before).some(([key, value]) => after[key] !== value)
