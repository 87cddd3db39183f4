import { SCREEN_WIDTH, type WidgetSize } from '#work/widgetTypes.ts'

import type { OptionGroupAttributes } from '../shared/options/optionModel.ts'

export interface RadioAttributes extends OptionGroupAttributes {
  mode?: RadioMode
}

export const RadioMode = { BUTTON: 'BUTTON', DEFAULT: 'DEFAULT' } as const
export type RadioMode = (typeof RadioMode)[keyof typeof RadioMode]

export interface RadioSizeSpec {
  headlineFontSize: number
  optionFontSize: number
  indicatorSize: number
  buttonPadding: string
  buttonIconFontSize: number
  minWidth: number
  maxWidth: number
}

export const RADIO_SIZE_TABLE: Record<WidgetSize, RadioSizeSpec> = {
  SMALL: {
    headlineFontSize: 14,
    optionFontSize: 12,
    indicatorSize: 16,
    buttonPadding: '5px 28px',
    buttonIconFontSize: 20,
    minWidth: 90,
    maxWidth: SCREEN_WIDTH,
  },
  MEDIUM: {
    headlineFontSize: 16,
    optionFontSize: 14,
    indicatorSize: 20,
    buttonPadding: '8px 32px',
    buttonIconFontSize: 24,
    minWidth: 90,
    maxWidth: SCREEN_WIDTH,
  },
  LARGE: {
    headlineFontSize: 18,
    optionFontSize: 16,
    indicatorSize: 24,
    buttonPadding: '14px 36px',
    buttonIconFontSize: 28,
    minWidth: 90,
    maxWidth: SCREEN_WIDTH,
  },
}
