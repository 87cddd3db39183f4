import { clampNumber } from '#base/numbers.ts'
import { isNativeShell } from '#base/platform.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'

/** From 0 to 1: what a page outside the shell takes for its brightness. */
let keptBrightness = 1

export const screenBrightness = {
  /** In percent, or -1 while the app hasn't set any. */
  async getBrightness(): Promise<number> {
    if (!isNativeShell()) return Math.round(keptBrightness * 100)
    try {
      const value = await new Promise<unknown>((resolve, reject) =>
        shellPlugin('cordova.plugins.brightness').getBrightness(resolve, reject),
      )
      console.info('getBrightness native value', value)
      const fraction = Number(value)
      return fraction === -1 ? -1 : Math.round(fraction * 100)
    } catch (failure) {
      console.error('getBrightness error', failure)
      throw new Error('getBrightness error')
    }
  },

  setBrightness(percent: number): void {
    const fraction = clampNumber(percent, 0, 100) / 100
    if (!isNativeShell()) {
      keptBrightness = fraction
      return
    }
    const failed = (failure: unknown) => console.error('setBrightness error', failure)
    try {
      const done = () => console.info('setBrightness success', fraction)
      shellPlugin('cordova.plugins.brightness').setBrightness(fraction, done, failed)
    } catch (failure) {
      failed(failure)
    }
  },

  setKeepScreenOn(isKeptOn: boolean): void {
    if (!isNativeShell()) return
    try {
      shellPlugin('cordova.plugins.brightness').setKeepScreenOn(isKeptOn)
    } catch (failure) {
      console.error('setKeepScreenOn error', failure)
    }
  },
}
