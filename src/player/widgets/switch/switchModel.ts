import { settings } from '#base/settings.ts'
import type { SwitchStyle } from '#work/widgetSizes.ts'
import type { BackgroundMode, ImageResizeMode } from '#work/widgetTypes.ts'

export interface SwitchAttributes {
  value?: boolean
  disabled?: boolean
  backgroundMode?: BackgroundMode
  mode?: SwitchStyle
  /** Of the template when it is on. */
  color?: string
  backgroundOpenImage?: string
  backgroundCloseImage?: string
  imageResizeMode?: ImageResizeMode
}

export const SWITCH_DEFAULTS = {
  openImage: `${settings.staticFileBase}884/l4zc62wn.png`,
  closeImage: `${settings.staticFileBase}884/l4zc62tv.png`,
  /** Width by height of the drawing. */
  templateRatio: 1.8,
  minWidth: 26,
  minHeight: 14,
}
