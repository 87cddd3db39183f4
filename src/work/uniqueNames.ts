/** The name itself while it is free, else with the first free number from its own number on. */
export function getUniqueName(name: string, names: readonly string[]): string {
  if (!names.includes(name)) return name
  const base = name.replace(/\d+$/, '')
  const isNumbered = (other: string) =>
    other.slice(0, base.length).toLowerCase() === base.toLowerCase() &&
    /^\d+$/.test(other.slice(base.length))
  // File names end in time stamps of 17 digits: a plain number of that size can't be counted up.
  const taken = new Set(names.filter(isNumbered).map((other) => BigInt(other.slice(base.length))))
  let number = BigInt(name.slice(base.length) || 1)
  while (taken.has(number)) number++
  return base + number
}
