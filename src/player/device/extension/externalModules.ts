// Modules that are no part of the player: their scripts define a global object each.
import { loadScript } from '#base/loaders.ts'
import { settings } from '#base/settings.ts'
import { delay } from '#base/timing.ts'

const EXTERNAL_MODULES = new Map([
  ['crypto-js', { path: 'crypto-js/4.1.1/crypto-js.js', globalName: 'CryptoJS' }],
])

/** A missing file may keep the work waiting no longer than this. */
const LOAD_LIMIT_MS = 20_000

/** What the module that runs now has asked for: addresses by name. */
export const modules = new Map<string, string>()

export function requireExternalModule(name: string): void {
  const known = EXTERNAL_MODULES.get(name)
  if (known) modules.set(name, `${settings.staticFileBase}mintleaf/modules/${known.path}`)
}

export const getExternalModules = (): string[] => [...modules.values()]

export const clearExternalModules = (): void => modules.clear()

export const isExternalModule = (name: string): boolean => EXTERNAL_MODULES.has(name)

/** Nothing while the script isn't there. */
export function findExternalModule(name: string): unknown {
  const known = EXTERNAL_MODULES.get(name)
  return known && (window as unknown as Record<string, unknown>)[known.globalName]
}

/** The work starts without a module that can't be had. */
export async function loadExternalModule(address: string): Promise<void> {
  const isLate = delay(LOAD_LIMIT_MS).then(() => {
    throw new Error(`no answer from ${address}`)
  })
  await Promise.race([loadScript(address), isLate]).catch((failure: unknown) =>
    console.error('extension module is missing', address, failure),
  )
}
