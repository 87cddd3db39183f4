// Plays a work in the editor's preview page, inside this page as the editor does it.
import { onTestFinished } from 'vitest'

import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'
import type { PackagedWork } from '#work/records.ts'

import type { TestServices } from '../services.ts'

export interface Played {
  window: Window
  document: Document
  /** What the player has told its host so far. */
  log: RuntimeLogRecord[]
  /** The printed texts among it. */
  printed: () => string[]
}

/** Fills the browser's window, so that touches meet what they aim at. */
export async function openPreview(): Promise<Played> {
  const frame = document.createElement('iframe')
  frame.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%; border: 0'
  frame.src = '/editor-player.html'
  const loaded = new Promise((done) => frame.addEventListener('load', done))
  document.body.append(frame)
  const log: RuntimeLogRecord[] = []
  const collect = ({ source, data }: MessageEvent) => {
    if (source === frame.contentWindow && data?.type === 'RUNTIME_LOG') log.push(data.data)
  }
  window.addEventListener('message', collect)
  onTestFinished(() => {
    window.removeEventListener('message', collect)
    frame.remove()
  })
  await loaded
  // The test runner's server puts this call around whatever is imported late.
  const runner = { wrapDynamicImport: (load: () => unknown) => load() }
  Object.assign(frame.contentWindow!, { __vitest_browser_runner__: runner })
  return {
    window: frame.contentWindow!,
    document: frame.contentDocument!,
    log,
    printed: () => log.flatMap(({ type, message }) => (type === 'print' ? message.trim() : [])),
  }
}

/** User agents that the player tells apart: the phone app's own, and a desktop browser's. */
export const SHELL =
  'Mozilla/5.0 (Linux; Android 13) Chrome/120.0.0.0 Mobile Safari/537.36 tovishell'
export const DESKTOP = 'Mozilla/5.0 (Windows NT 10.0; Win64; x64) Chrome/120.0.0.0 Safari/537.36'

/** Waits until the first screen stands, or the notice that the work can't start. */
export async function playWork(
  options: PackagedWork,
  prepare?: {
    userAgent?: string
    fetch?: typeof fetch
    services?: TestServices
    inShell?: boolean
  },
): Promise<Played> {
  const played = await openPreview()
  const { userAgent, services, inShell, ...globals } = prepare ?? {}
  await services?.serve(played.window)
  if (inShell) await installShell(played.document)
  if (userAgent) Object.defineProperty(played.window.navigator, 'userAgent', { value: userAgent })
  Object.assign(played.window, globals)
  played.window.postMessage({ type: 'run', options }, '/')
  while (!played.document.querySelector('#rootPlayer, [role="alert"]')) {
    await new Promise((done) => requestAnimationFrame(done))
  }
  return played
}

/** Puts the stand-in for the phone's shell around the player: the frame's `toviShell` is its phone. */
async function installShell(document: Document): Promise<void> {
  const script = document.createElement('script')
  Object.assign(script, { type: 'module', src: '/stand-ins/shell/shell.ts' })
  const installed = new Promise((done) => script.addEventListener('load', done))
  document.head.append(script)
  await installed
  document.dispatchEvent(new Event('deviceready'))
}
