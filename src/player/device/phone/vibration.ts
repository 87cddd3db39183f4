import { isNativeShell } from '#base/platform.ts'
import { postToHost } from '#player/core/hostMessages.ts'

const MAX_DURATION = 2 ** 31 - 1

export function startDeviceVibrating(durationMs: number = 1000): void {
  const duration = Math.min(durationMs, MAX_DURATION)
  if (!isNativeShell()) postToHost({ type: 'DEVICE_VIBRATE', data: { duration } })
  vibrate(duration)
}

export function stopDeviceVibrating(): void {
  if (!isNativeShell()) postToHost({ type: 'DEVICE_NOT_VIBRATE' })
  vibrate(0)
}

/** In the shell this is the work of a plugin. Some browsers can't. */
function vibrate(durationMs: number): void {
  try {
    if (navigator.vibrate?.(durationMs) === false) throw new Error('vibrate error')
  } catch (error) {
    console.error(error)
  }
}
