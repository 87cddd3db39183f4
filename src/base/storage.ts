// Texts that outlive the app's runs. A device may refuse them (a frame without storage) or have
// no room left: then they are kept for this run only, and nothing here ever throws.

const keptForThisRun = new Map<string, string>()

export const readStoredText = (key: string): string | undefined =>
  keptForThisRun.get(key) ?? onDevice((storage) => storage.getItem(key)) ?? undefined

/** False when the text will be gone after this run: tell the user. */
export function writeStoredText(key: string, text: string): boolean {
  const isStored = onDevice((storage) => {
    storage.setItem(key, text)
    return true
  })
  if (isStored) keptForThisRun.delete(key)
  else keptForThisRun.set(key, text)
  return Boolean(isStored)
}

/** False when one of the texts will be gone after this run. */
export const writeStoredTexts = (entries: readonly (readonly [string, string])[]): boolean =>
  entries.map(([key, text]) => writeStoredText(key, text)).every(Boolean)

/** Whether the device would keep so many characters more. */
export const hasRoomFor = (length: number): boolean =>
  Boolean(
    onDevice((storage) => {
      const key = 'ROOM'
      storage.setItem(key, ' '.repeat(length))
      storage.removeItem(key)
      return true
    }),
  )

export function removeStoredText(key: string): void {
  keptForThisRun.delete(key)
  onDevice((storage) => storage.removeItem(key))
}

export const removeStoredTexts = (keys: readonly string[]): void => keys.forEach(removeStoredText)

export const listStoredKeys = (): string[] => [
  ...new Set([...(onDevice((storage) => Object.keys(storage)) ?? []), ...keptForThisRun.keys()]),
]

function onDevice<T>(action: (storage: Storage) => T): T | undefined {
  try {
    // Where storage is refused, reading the property itself throws.
    return action(window.localStorage)
  } catch {
    return undefined
  }
}
