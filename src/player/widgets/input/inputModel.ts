import type { BackgroundMode, ImageResizeMode, TextAlign } from '#work/widgetTypes.ts'

export const INPUT_ICON = 'icon-widget-input'
export const INPUT_PLACEHOLDER_COLOR = '#c1c1c1'
/** Also the colour of a text that can't be changed. */
export const INPUT_VALUE_COLOR = '#333333'
export const INPUT_BACKGROUND_COLOR = '#5DC5FB'
export const INPUT_ERROR_COLOR = '#fb1919ff'
export const INPUT_FONT_SIZE = 14
export const INPUT_MIN_WIDTH = 40
export const INPUT_MIN_HEIGHT = 20

const InputTemplateMode = {
  CONTAINED_NORMAL: 'CONTAINED_NORMAL',
  CONTAINED_ROUND: 'CONTAINED_ROUND',
  OUTLINED_NORMAL: 'OUTLINED_NORMAL',
  OUTLINED_FLAT: 'OUTLINED_FLAT',
} as const
type InputTemplateMode = (typeof InputTemplateMode)[keyof typeof InputTemplateMode]

export interface InputAttributes {
  value?: string
  placeholder?: string
  placeholderColor?: string
  valueColor?: string
  fontFamily?: string
  fontSize?: number
  textAlign?: TextAlign
  /** The empty text is an error too; without one there is no message. */
  errorMessage?: string
  disabled?: boolean
  backgroundMode?: BackgroundMode
  templateMode?: InputTemplateMode
  /** The colour of the template. */
  backgroundColor?: string
  /** A picture's id or address. */
  backgroundImage?: string
  imageResizeMode?: ImageResizeMode

  // No field looks at these three any more, but programs set and read them.
  color?: string
  mode?: string
  sizeType?: string
}

export const hasErrorMessage = ({ errorMessage }: InputAttributes): boolean =>
  errorMessage !== undefined && errorMessage !== null
