import { runtimeLog } from '#player/core/runtimeLog.ts'
import type { WidgetRecord } from '#work/records.ts'

import { accentColour } from '../shared/accentColour.ts'
import { MarkedOption } from '../shared/options/MarkedOption.tsx'
import { OptionGroup } from '../shared/options/OptionGroup.tsx'
import {
  lookOf,
  type OptionGroupAttributes,
  type OptionRecord,
} from '../shared/options/optionModel.ts'
import { CHECKBOX_SIZE_TABLE } from './checkboxModel.ts'
import {
  setCheckboxWidgetOptionSelected,
  setCheckboxWidgetOptionUnselected,
} from './checkboxOperations.ts'

import './checkbox.css'

export function CheckboxView({ widget }: { widget: WidgetRecord }) {
  const { sizeType, disabled, color } = widget.attributes as OptionGroupAttributes
  const spec = CHECKBOX_SIZE_TABLE[sizeType ?? 'MEDIUM'] ?? CHECKBOX_SIZE_TABLE.MEDIUM
  return (
    <OptionGroup
      widget={widget}
      role="group"
      className="checkbox-group"
      spec={spec}
      renderOption={(option, index) => (
        <MarkedOption
          kind="checkbox"
          option={option}
          look={lookOf(option, disabled)}
          colour={accentColour(color)}
          markSize={spec.boxSize}
          onPress={() => toggle(widget, option, index + 1)}
        />
      )}
    />
  )
}

function toggle({ id, type, attributes }: WidgetRecord, option: OptionRecord, position: number) {
  if (attributes.disabled || option.state === 'disabled') return
  const { isSelected, content } = option
  if (isSelected) setCheckboxWidgetOptionUnselected(id, position)
  else setCheckboxWidgetOptionSelected(id, position)
  runtimeLog.playerWidgetLog({
    widgetId: id,
    widgetType: type,
    message: isSelected ? 'onCheckboxUnselected' : 'onCheckboxSelected',
    values: { index: position, content },
  })
}
