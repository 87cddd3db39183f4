// What radio and check-box groups have in common: a headline over a list of options.
import type { WidgetSize } from '#work/widgetTypes.ts'

export interface OptionRecord {
  content: string
  /** "correct" and "incorrect" tell the user how the answer was; any other text tells nothing. */
  state?: string
  isSelected?: boolean
}

export interface OptionGroupAttributes {
  options?: OptionRecord[]
  color?: string
  headline?: string
  headlineVisible?: boolean
  sizeType?: WidgetSize
  disabled?: boolean
}

export const MAX_OPTION_COUNT = 8
export const MAX_OPTION_TEXT_LENGTH = 200

export type OptionLook = 'correct' | 'incorrect' | 'disabled' | 'selected' | 'normal'

/** An answer shows whatever else holds for its option. */
export function lookOf({ state, isSelected }: OptionRecord, isGroupDisabled: unknown): OptionLook {
  if (state === 'correct' || state === 'incorrect' || state === 'disabled') return state
  if (isGroupDisabled) return 'disabled'
  return isSelected ? 'selected' : 'normal'
}

export const CORRECT_COLOR = '#34c958ff'
export const INCORRECT_COLOR = '#ff2f2fff'

/** The symbol that tells how the answer was. */
export const answerIconOf = ({ state }: OptionRecord): string | undefined =>
  state === 'correct' || state === 'incorrect' ? `icon-radio-${state}` : undefined
