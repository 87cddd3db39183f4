/*
 * Holds the button's attributes, defaults and limits in one place, so that the view and the
 * package that describes the button work with the same numbers.
 */
import { settings } from '#base/settings.ts'
import type { BackgroundMode, ImageResizeMode, TextAlign } from '#work/widgetTypes.ts'

/**
 * Fields may be missing, so a reader needs its own fallback, as the view has for maxFontSize.
 */
export interface NewButtonAttributes {
  /** A truth value, or its text. */
  textVisible?: boolean | string
  text?: unknown
  textColor?: string
  fontFamily?: string
  /** The text grows with the button up to this size. */
  maxFontSize?: number
  textAlign?: TextAlign
  iconVisible?: boolean | string
  iconId?: string
  iconColor?: string
  backgroundMode?: BackgroundMode
  templateMode?: ButtonTemplateMode
  /** The colour of the template. */
  backgroundColor?: string
  /** A picture's id, or an address. */
  backgroundImage?: string
  imageResizeMode?: ImageResizeMode
  disabled?: boolean
}

/**
 * The constant and the type share a name: the one gives the values at run time, the other allows
 * just these four texts.
 */
export const ButtonTemplateMode = {
  RECTANGLE_FILL: 'RECTANGLE_FILL',
  RECTANGLE_OUTLINE: 'RECTANGLE_OUTLINE',
  CIRCLE_FILL: 'CIRCLE_FILL',
  CIRCLE_OUTLINE: 'CIRCLE_OUTLINE',
} as const
export type ButtonTemplateMode = (typeof ButtonTemplateMode)[keyof typeof ButtonTemplateMode]

export const BUTTON_ICON = 'icon-widget-button'
export const BUTTON_BACKGROUND_COLOR = '#B8DFFF'
export const BUTTON_TEXT_COLOR = '#32383E'
export const BUTTON_ICON_COLOR = '#32383E'
export const BUTTON_FONT_FAMILY = 'sans-serif'
export const BUTTON_BACKGROUND_IMAGE = settings.defaultButtonBackgroundAddress

/**
 * The view raises smaller results to this size, even above the author's own maximum.
 */
export const BUTTON_MIN_FONT_SIZE = 12
export const BUTTON_MAX_FONT_SIZE = 80
export const BUTTON_DEFAULT_MAX_FONT_SIZE = 60
export const BUTTON_MIN_WIDTH = 36
export const BUTTON_MAX_WIDTH = 360
export const BUTTON_MIN_HEIGHT = 36
export const BUTTON_MAX_HEIGHT = 360

/**
 * Paddings count for one side, so the font size calculation takes them off twice.
 */
export const BUTTON_TEMPLATE_PADDING_X = 12
export const BUTTON_TEMPLATE_PADDING_Y = 8
export const BUTTON_IMAGE_PADDING_X = 20
export const BUTTON_IMAGE_PADDING_Y = 12
