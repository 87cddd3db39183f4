import { SCREEN_WIDTH, type WidgetSize } from '#work/widgetTypes.ts'

interface CheckboxSizeSpec {
  headlineFontSize: number
  optionFontSize: number
  boxSize: number
  minWidth: number
  maxWidth: number
}

const spec = (headlineFontSize: number, optionFontSize: number, boxSize: number) => ({
  headlineFontSize,
  optionFontSize,
  boxSize,
  minWidth: 60,
  maxWidth: SCREEN_WIDTH,
})

export const CHECKBOX_SIZE_TABLE: Record<WidgetSize, CheckboxSizeSpec> = {
  SMALL: spec(14, 12, 16),
  MEDIUM: spec(16, 14, 20),
  LARGE: spec(18, 16, 24),
}
