// What the shell notices on its own becomes messages of the page to itself, so that the program's
// handlers never run inside the shell's calls.
import { isNativeShell } from '#base/platform.ts'
import { APP_TARGET, DEVICE_TARGET } from '#player/core/eventTargets.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'

const SHAKE_SENSITIVITY = 40

export function hookDeviceEvents(): void {
  document.addEventListener('pause', () => postAppDeviceEvent('BACKGROUND'))
  document.addEventListener('resume', () => postAppDeviceEvent('ACTIVE'))
  const failed = (failure: unknown) => console.error('shake error', failure)
  try {
    const shaken = () => postDeviceEvent('SHAKE', DEVICE_TARGET)
    shellPlugin('shake').startWatch(shaken, SHAKE_SENSITIVITY, failed)
  } catch (failure) {
    failed(failure)
  }
}

/** Without a shell, the app is in the background while its page is hidden. */
export function hookPageVisibility(): void {
  document.addEventListener('visibilitychange', () => {
    if (isNativeShell()) return
    postAppDeviceEvent(document.visibilityState === 'hidden' ? 'BACKGROUND' : 'ACTIVE')
  })
}

const postAppDeviceEvent = (eventType: 'ACTIVE' | 'BACKGROUND'): void =>
  postDeviceEvent(eventType, APP_TARGET)

const postDeviceEvent = (eventType: string, target: string) =>
  window.postMessage({ type: 'deviceEvent', args: [eventType, target] }, '*')
