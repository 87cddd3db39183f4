import { getFileExtension } from '#base/files.ts'

/** The name itself while it is free, else with the first free number from its own number on. */
export function getUniqueName(name: string, names: readonly string[]): string {
  if (!names.includes(name)) return name
  const taken = new Set(names.map((other) => other.toLowerCase()))
  const base = name.replace(/\d+$/, '')
  // File names end in time stamps of 17 digits: a plain number of that size can't be counted up.
  let number = BigInt(name.slice(base.length) || 1)
  while (taken.has((base + number).toLowerCase())) number++
  return base + number
}

/** The number comes before the extension. */
export function getUniqueFileName(fileName: string, names: readonly string[]): string {
  const extension = getFileExtension(fileName)
  const withoutExtension = (name: string) => name.slice(0, name.length - extension.length)
  const taken = names.filter((name) => getFileExtension(name) === extension)
  return getUniqueName(withoutExtension(fileName), taken.map(withoutExtension)) + extension
}
