import { fadeColor } from '#base/colours.ts'
import { valueToText } from '#base/values.ts'
import { IconFont } from '#kit/IconFont.tsx'

import { pressedByKeys } from '../pressedByKeys.ts'
import {
  answerIconOf,
  CORRECT_COLOR,
  INCORRECT_COLOR,
  type OptionLook,
  type OptionRecord,
} from './optionModel.ts'

interface Props {
  kind: 'radio' | 'checkbox'
  option: OptionRecord
  look: OptionLook
  /** The colour of the group. */
  colour: string
  markSize: number
  onPress: () => void
}

/** A text behind a round or a square mark. */
export function MarkedOption({ kind, option, look, colour, markSize, onPress }: Props) {
  const isCheckbox = kind === 'checkbox'
  const isSelected = Boolean(option.isSelected)
  const isFilled = Boolean(answerIconOf(option)) || (isCheckbox && look === 'selected')
  const icon = answerIconOf(option) ?? (isCheckbox && isSelected ? 'icon-radio-correct' : undefined)
  const markColour = markColours[look] ?? colour
  const textColour = textColours[look]
  return (
    <div
      {...pressedByKeys}
      role={kind}
      aria-checked={isSelected}
      aria-disabled={look === 'disabled'}
      // The feedback animations find the rows of a check-box group by this class.
      className={isCheckbox ? 'option checkbox-widget-box' : 'option'}
      style={{
        color: textColour,
        backgroundColor: isCheckbox && isFilled ? fadeColor(markColour, 0.1) : undefined,
      }}
      onClick={onPress}
    >
      <span
        className={`option-mark ${kind}-mark ${kind}-mark-${look}`}
        style={{
          width: markSize,
          height: markSize,
          fontSize: markSize - 4,
          borderColor: markColour,
          backgroundColor: isFilled ? markColour : 'white',
          color: isFilled ? 'white' : textColour,
        }}
      >
        {icon && <IconFont type={icon} />}
      </span>
      <span className="option-label" dir="auto">
        {valueToText(option.content)}
      </span>
    </div>
  )
}

const markColours: Partial<Record<OptionLook, string>> = {
  correct: CORRECT_COLOR,
  incorrect: INCORRECT_COLOR,
  disabled: '#e6e6e6',
}

const textColours: Partial<Record<OptionLook, string>> = {
  correct: CORRECT_COLOR,
  incorrect: INCORRECT_COLOR,
  disabled: '#d9d9d9',
}
