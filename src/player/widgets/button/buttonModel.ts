import { SCREEN_WIDTH } from '#work/widgetTypes.ts'

export interface ButtonAttributes {
  text?: unknown
  iconId?: string
  color?: string
  mode?: ButtonMode
  sizeType?: ButtonSize
  disabled?: boolean
}

export const ButtonMode = {
  OUTLINED_ICON: 'OUTLINED_ICON',
  OUTLINED_TEXT: 'OUTLINED_TEXT',
  CONTAINED_TEXT: 'CONTAINED_TEXT',
  CONTAINED_ICON: 'CONTAINED_ICON',
} as const
export type ButtonMode = (typeof ButtonMode)[keyof typeof ButtonMode]

const ButtonContentKind = { TEXT: 'TEXT', ICON: 'ICON' } as const
type ButtonContentKind = (typeof ButtonContentKind)[keyof typeof ButtonContentKind]

export const ButtonSize = {
  TINY: 'TINY',
  SMALL: 'SMALL',
  MEDIUM: 'MEDIUM',
  LARGE: 'LARGE',
  HUGE: 'HUGE',
} as const
export type ButtonSize = (typeof ButtonSize)[keyof typeof ButtonSize]

interface ButtonSizeSpec {
  height: number
  fontSize: number
  minWidth: number
  maxWidth: number
}

export function getButtonContentKind(mode: unknown): ButtonContentKind | undefined {
  switch (mode) {
    case ButtonMode.CONTAINED_TEXT:
    case ButtonMode.OUTLINED_TEXT:
      return ButtonContentKind.TEXT
    case ButtonMode.CONTAINED_ICON:
    case ButtonMode.OUTLINED_ICON:
      return ButtonContentKind.ICON
    default:
      return undefined
  }
}

/** The height follows the size type alone, whatever the widget's record says. */
export function getButtonSizeSpec(size: unknown, mode: unknown): ButtonSizeSpec | undefined {
  const kind = getButtonContentKind(mode)
  return kind && BUTTON_SIZE_TABLES[kind].get(size)
}

const spec = (height: number, fontSize: number, minWidth: number): ButtonSizeSpec => ({
  height,
  fontSize,
  minWidth,
  maxWidth: SCREEN_WIDTH,
})

const BUTTON_SIZE_TABLES: Record<ButtonContentKind, Map<unknown, ButtonSizeSpec>> = {
  ICON: new Map([
    [ButtonSize.TINY, spec(32, 20, 32)],
    [ButtonSize.SMALL, spec(40, 24, 40)],
    [ButtonSize.MEDIUM, spec(56, 24, 56)],
    [ButtonSize.LARGE, spec(80, 44, 80)],
    [ButtonSize.HUGE, spec(112, 52, 112)],
  ]),
  TEXT: new Map([
    [ButtonSize.TINY, spec(28, 12, 64)],
    [ButtonSize.SMALL, spec(28, 12, 64)],
    [ButtonSize.MEDIUM, spec(40, 16, 68)],
    [ButtonSize.LARGE, spec(52, 20, 78)],
    [ButtonSize.HUGE, spec(52, 20, 78)],
  ]),
}
