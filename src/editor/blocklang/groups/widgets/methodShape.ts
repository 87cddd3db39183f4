import { type BlockSvg, Tamber } from '#blocks/tamber.ts'
import { getWidgetMethod } from '#work/widgetTypeRegistry.ts'

import { messageText } from '../../registry/definitions.ts'
import { getOutputCheckTypes } from './checkTypes.ts'
import { abilityChoice, visibilityChoice } from './propertyShape.ts'
import {
  appendRow,
  appendValue,
  appendWidgetChooser,
  choice,
  gaveValueBefore,
  labelField,
  markKind,
  registerWidgetMutator,
  showAsInvalid,
  showTooltip,
  textOf,
  widgetDropdownOptions,
} from './widgetShapes.ts'

export function registerMethodMutator(): void {
  registerWidgetMutator(
    'widget_method_mutator',
    { method: 'method', widget_type: '', is_any_widget: 'false' },
    shapeMethod,
  )
}

function shapeMethod(
  block: BlockSvg,
  mutation: { method: string; widget_type: string; is_any_widget: string },
  element: Element | undefined,
): void {
  const { method: key, widget_type: type } = mutation
  const method = getWidgetMethod(type, key)
  if (!method) {
    console.error('WIDGET_METHOD_MUTATOR getWidgetMethod error', type, key)
    appendRow(block, labelField(block, ''), 'METHOD')
    showAsInvalid(block, 'METHOD')
    return
  }
  block.set_disabled(false)
  const isAny = mutation.is_any_widget === 'true'
  appendWidgetChooser(block, type, isAny)
  if (isAny && key === '__setVisible') appendRow(block, visibilityChoice(), 'DISPLAY')
  if (isAny && key === '__setDisabled') appendRow(block, abilityChoice(), 'DISABLED')

  const { callMethodLabel, icon, color, inputsInline } = method.blockOptions ?? {}
  if (callMethodLabel !== false) {
    const call = textOf(type, callMethodLabel) || messageText('WIDGET_METHOD_CALL_MSG')
    block.get_input('WIDGET_ID_CONTAINER')!.insert_field_at(0, labelField(block, call))
  }
  const src = icon && (icon.startsWith('https://') ? icon : Tamber.Msg[icon])
  if (src) {
    const row = block.append_dummy_input('ICON_CONTAINER', 'WIDGET_ID_CONTAINER')
    row.append_field(block.field_image_factory({ src }))
  }
  if (color) block.set_colour(color)
  // A saved block keeps its kind when the widget's author has changed it: its stack would fall apart.
  if (gaveValueBefore(block, element) ?? method.valueType) {
    block.set_previous_statement(false)
    block.set_next_statement(false)
    block.set_output(true, method.valueType && getOutputCheckTypes(method.valueType))
  }
  markKind(block)
  const words = textOf(type, method.label)
  if (words) appendRow(block, labelField(block, words), 'METHOD')
  showTooltip(block, type, method.tooltip)
  if (inputsInline === false) block.set_inputs_inline(false)

  for (const param of method.params) {
    const name = `PARAM_${param.key}`
    const text = textOf(type, param.label)
    if (param.dropdown) {
      const row = block.append_dummy_input()
      if (text) row.append_field(labelField(block, text), `${name}_LABEL`)
      row.append_field(choice(widgetDropdownOptions(type, param.dropdown)), name)
    } else {
      const input = appendValue(block, name, param, param.defaultValue)
      if (text) input.insert_field_at(0, labelField(block, text), `${name}_LABEL`)
    }
    if (param.labelAfter) {
      appendRow(block, labelField(block, textOf(type, param.labelAfter)), `${name}_LABEL_AFTER`)
    }
  }
}
