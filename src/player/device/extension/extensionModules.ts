// The modules that extension widgets may ask for. Code gets its answer at once, so each module that it
// names is loaded before it runs.
import { isNativeShell } from '#base/platform.ts'

import { screenBrightness } from '../plugins/screenBrightness.ts'

const ownModules = () => import('./modules/ownModules.ts')

const loaders = new Map<string, () => Promise<unknown>>([
  ['http', async () => (await ownModules()).extensionHttp],
  ['lodash', async () => (await import('lodash')).default],
  ['qrcode', async () => (await import('qrcode')).default],
  ['pedometer', async () => ({ default: (await ownModules()).pedometer })],
  ['websocket', async () => (await ownModules()).extensionWebSocket],
  ['brightness', async () => screenBrightness],
  ['stepper', async () => (await ownModules()).stepper],
  ['axios', async () => (await import('./modules/extensionHttpClient.ts')).extensionHttpClient],
  ['utils', async () => ({ isNative: isNativeShell })],
  ['vika', async () => (await import('@vikadata/vika')).Vika],
  ['antd-mobile', () => import('antd-mobile')],
  ['color', async () => (await import('color')).default],
  ['html2canvas', async () => (await import('html2canvas-pro')).default],
])

const loaded = new Map<string, unknown>()

export async function loadModulesFor(code: string): Promise<void> {
  if (!code.includes('require')) return
  const isNamed = (name: string) => new RegExp(`(["'\`])${name}\\1`).test(code)
  const wanted = [...loaders].filter(([name]) => !loaded.has(name) && isNamed(name))
  await Promise.all(wanted.map(async ([name, load]) => loaded.set(name, await load())))
}

export const findModule = (name: string): unknown => loaded.get(name)
