// The sizes that size types stand for. Older works store only the size type.

import type { Size } from './records.ts'
import { WidgetSize } from './widgetTypes.ts'

interface InputSizeSpec {
  fontSize: number
  minWidth: number
  maxWidth: number
  height: number
}

/**
 * Only the height and font size are applied when old inputs are migrated.
 */
const INPUT_SIZE_TABLE: Record<WidgetSize, InputSizeSpec> = {
  SMALL: { fontSize: 14, minWidth: 44, maxWidth: 360, height: 32 },
  MEDIUM: { fontSize: 16, minWidth: 56, maxWidth: 360, height: 48 },
  LARGE: { fontSize: 18, minWidth: 78, maxWidth: 360, height: 60 },
}

/**
 * Gives undefined for a missing or unknown size type, so callers must keep what they have.
 */
export const getInputSizeSpec = (size: unknown): InputSizeSpec | undefined =>
  isWidgetSize(size) ? INPUT_SIZE_TABLE[size] : undefined

export const SwitchStyle = { DEFAULT: 'DEFAULT', PRIMARY: 'PRIMARY' } as const
export type SwitchStyle = (typeof SwitchStyle)[keyof typeof SwitchStyle]

/**
 * Looked up by style, then size: PRIMARY and SMALL give 32 by 18.
 */
const SWITCH_SIZE_TABLE: Record<SwitchStyle, Record<WidgetSize, Size>> = {
  DEFAULT: {
    SMALL: { width: 26, height: 14 },
    MEDIUM: { width: 36, height: 20 },
    LARGE: { width: 46, height: 26 },
  },
  PRIMARY: {
    SMALL: { width: 32, height: 18 },
    MEDIUM: { width: 46, height: 26 },
    LARGE: { width: 60, height: 34 },
  },
}

/**
 * Both values must be known, else the result is undefined. The object is the table's own, so copy
 * from it and don't change it.
 */
export const getSwitchSize = (style: unknown, size: unknown): Size | undefined =>
  isSwitchStyle(style) && isWidgetSize(size) ? SWITCH_SIZE_TABLE[style][size] : undefined

/**
 * Compares with the listed values, so inherited names such as "constructor" never reach the
 * tables.
 */
const isWidgetSize = (value: unknown): value is WidgetSize =>
  Object.values<unknown>(WidgetSize).includes(value)

const isSwitchStyle = (value: unknown): value is SwitchStyle =>
  Object.values<unknown>(SwitchStyle).includes(value)
