import { isNativeShell } from '#base/platform.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { screenBrightness } from '../plugins/screenBrightness.ts'

const MASK_OPACITY_WHEN_DARK = 0.6

export const brightness = {
  getBrightness: (): Promise<number> => screenBrightness.getBrightness(),

  setBrightness(value: unknown): void {
    const type = 'error'
    if (!WidgetValidator.isNumber(value, { type, messageId: 'brightnessTypeError' })) return
    if (!WidgetValidator.range(value, { max: 100 }, { type, messageId: 'brightnessLessThan' })) {
      return
    }
    if (!WidgetValidator.range(value, { min: 0 }, { type, messageId: 'brightnessGreaterThan' })) {
      return
    }
    if (!isNativeShell()) {
      // On the page, for a program may set it before the mask is there.
      const opacity = MASK_OPACITY_WHEN_DARK * (1 - value / 100)
      document.documentElement.style.setProperty('--screen-mask-opacity', String(opacity))
    }
    screenBrightness.setBrightness(value)
  },

  setKeepScreenOn(isKeptOn: boolean): void {
    const input = { messageId: 'brightnessKeepScreenOnNotSupported' } as const
    if (WidgetValidator.condition(isNativeShell(), input)) {
      screenBrightness.setKeepScreenOn(isKeptOn)
    }
  },
}
