/** A key string such as "control+s", several of them, or a choice by platform. */
export type HotkeySpec =
  | string
  | readonly string[]
  | { osx?: HotkeySpec; windows?: HotkeySpec; linux?: HotkeySpec }

interface HotkeyHandler {
  keys: HotkeySpec
  /** False leaves the key to the handlers after it. */
  callback: (event?: KeyboardEvent) => unknown
}

/** Handlers in the order of their registration: the first that doesn't decline takes the key. */
export class HotkeyRegistry {
  readonly #handlers: HotkeyHandler[] = []

  addHandler(handler: HotkeyHandler): void {
    this.#handlers.push(handler)
  }

  removeHandler(handler: HotkeyHandler): void {
    const index = this.#handlers.indexOf(handler)
    if (index >= 0) this.#handlers.splice(index, 1)
  }

  /** Tells whether some handler took the key. */
  dispatch(keyString: string, event?: KeyboardEvent): boolean {
    // A copy: a callback may add and remove handlers.
    return [...this.#handlers].some(
      ({ keys, callback }) => matches(keys, keyString) && callback(event) !== false,
    )
  }
}

/** Modifiers in a fixed order, then the key's name. Shift isn't told. */
export const toKeyString = ({ altKey, ctrlKey, metaKey, key }: KeyboardEvent): string =>
  [altKey && 'alt', ctrlKey && 'control', metaKey && 'command', key?.toLowerCase()]
    .filter(Boolean)
    .join('+')

function matches(keys: HotkeySpec | undefined, keyString: string): boolean {
  if (typeof keys === 'string') return keys === keyString
  if (Array.isArray(keys)) return keys.includes(keyString)
  if (typeof keys !== 'object' || keys === null) return false
  return matches(
    (keys as Exclude<HotkeySpec, string | readonly string[]>)[getPlatform()],
    keyString,
  )
}

function getPlatform(): 'osx' | 'windows' | 'linux' {
  if (navigator.platform.includes('Mac')) return 'osx'
  return navigator.platform.includes('Linux') ? 'linux' : 'windows'
}
