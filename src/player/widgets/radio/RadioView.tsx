import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { WidgetRecord } from '#work/records.ts'

import { accentColour } from '../shared/accentColour.ts'
import { MarkedOption } from '../shared/options/MarkedOption.tsx'
import { OptionGroup } from '../shared/options/OptionGroup.tsx'
import { lookOf, type OptionRecord } from '../shared/options/optionModel.ts'
import { getWidgetAnimation, playWidgetAnimation } from '../shared/widgetAnimation.ts'
import { ButtonOption } from './ButtonOption.tsx'
import { RADIO_SIZE_TABLE, RadioMode, type RadioAttributes } from './radioModel.ts'
import {
  getRadioWidgetSelectedOptionIndex,
  setRadioWidgetOptionSelectedOrDisabled,
} from './radioOperations.ts'

import './radio.css'

export function RadioView({ widget }: { widget: WidgetRecord }) {
  const { mode, sizeType, disabled, color } = widget.attributes as RadioAttributes
  const spec = RADIO_SIZE_TABLE[sizeType ?? 'MEDIUM'] ?? RADIO_SIZE_TABLE.MEDIUM
  const isButtons = mode === RadioMode.BUTTON
  return (
    <OptionGroup
      widget={widget}
      role="radiogroup"
      className={isButtons ? 'radio-buttons' : 'radio-indicators'}
      spec={spec}
      renderOption={(option, index) => {
        const common = {
          option,
          look: lookOf(option, disabled),
          colour: accentColour(color),
          onPress: () => select(widget, option, index),
        }
        return isButtons ? (
          <ButtonOption {...common} spec={spec} />
        ) : (
          <MarkedOption {...common} kind="radio" markSize={spec.indicatorSize} />
        )
      }}
    />
  )
}

function select(
  { id, type, animationRecord, attributes }: WidgetRecord,
  option: OptionRecord,
  index: number,
) {
  const { disabled, mode } = attributes as RadioAttributes
  const position = index + 1
  if (disabled || option.state === 'disabled') return
  if (getRadioWidgetSelectedOptionIndex(id) === position) return
  setRadioWidgetOptionSelectedOrDisabled(id, position, 'selected')
  playWidgetAnimation(id, type, getWidgetAnimation('click', animationRecord, mode), index)
  runtimeLog.playerWidgetLog({
    widgetId: id,
    widgetType: type,
    message: 'onRadioSelected',
    values: { index: position },
  })
}
