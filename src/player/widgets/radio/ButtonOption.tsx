import type { CSSProperties } from 'react'

import { fadeColor } from '#base/colours.ts'
import { valueToText } from '#base/values.ts'
import { IconFont } from '#kit/IconFont.tsx'

import {
  answerIconOf,
  CORRECT_COLOR,
  INCORRECT_COLOR,
  type OptionLook,
  type OptionRecord,
} from '../shared/options/optionModel.ts'
import type { RadioSizeSpec } from './radioModel.ts'

interface Props {
  option: OptionRecord
  look: OptionLook
  /** The colour of the group. */
  colour: string
  spec: RadioSizeSpec
  onPress: () => void
}

export function ButtonOption({ option, look, colour, spec, onPress }: Props) {
  const icon = answerIconOf(option)
  return (
    <button
      type="button"
      role="radio"
      aria-checked={Boolean(option.isSelected)}
      aria-disabled={look === 'disabled'}
      // The feedback animation finds the button by this class.
      className="option radio-widget-button"
      style={{ ...styleOf(look, colour), padding: spec.buttonPadding }}
      onClick={onPress}
    >
      <span className="option-label" dir="auto">
        {valueToText(option.content)}
      </span>
      {icon && (
        <span className="radio-button-icon" style={{ fontSize: spec.buttonIconFontSize }}>
          <IconFont type={icon} />
        </span>
      )}
    </button>
  )
}

function styleOf(look: OptionLook, colour: string): CSSProperties {
  switch (look) {
    case 'correct':
    case 'incorrect': {
      const answer = look === 'correct' ? CORRECT_COLOR : INCORRECT_COLOR
      return { ...tinted(answer, 0.8, 0.1), color: answer }
    }
    case 'disabled':
      return tinted('#e6e6e6', 1, 1)
    case 'selected':
      return tinted(colour, 1, 0.4)
    case 'normal':
      return tinted(colour, 0.8, 0.2)
  }
}

/** On white, whatever the screen behind it shows. */
function tinted(colour: string, border: number, fill: number): CSSProperties {
  const tint = fadeColor(colour, fill)
  return {
    borderColor: fadeColor(colour, border),
    background: `linear-gradient(${tint}, ${tint}) white`,
  }
}
