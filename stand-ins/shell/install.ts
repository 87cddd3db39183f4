import type { ShellPlugins } from '#player/core/shellPlugins.ts'

/** The shell adds its plugins after the page's scripts have run, right before it is ready. */
export function install<Name extends keyof ShellPlugins>(name: Name, plugin: ShellPlugins[Name]) {
  document.addEventListener('deviceready', () => put(name, plugin), { once: true })
}

function put(name: string, plugin: unknown): void {
  const keys = name.split('.')
  const last = keys.pop()!
  const place = keys.reduce<Record<string, unknown>>(
    (object, key) => (object[key] ??= {}) as Record<string, unknown>,
    window as unknown as Record<string, unknown>,
  )
  Object.defineProperty(place, last, { value: plugin, configurable: true })
}

/** Plugins answer on a later task. */
export const later = <Args extends unknown[]>(answer: (...args: Args) => void, ...args: Args) =>
  void setTimeout(answer, 0, ...args)
