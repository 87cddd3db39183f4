const kept = new Map<string, string>()

const forThisPage: Pick<Storage, 'getItem' | 'setItem' | 'removeItem'> = {
  getItem: (key) => kept.get(key) ?? null,
  setItem: (key, text) => void kept.set(key, text),
  removeItem: (key) => void kept.delete(key),
}

/** What this window knows also after a reload, unless its browser blocks cookies. */
export function getWindowStorage(): typeof forThisPage {
  try {
    return sessionStorage
  } catch {
    return forThisPage
  }
}
