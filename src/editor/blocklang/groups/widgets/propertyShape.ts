import { toText } from '#base/values.ts'
import { type BlockSvg, ControllerType, FieldNumber } from '#blocks/tamber.ts'
import {
  getValidatorMax,
  getValidatorMin,
  type WidgetPropertyDescriptor,
} from '#work/widgetTypeDescriptor.ts'
import { getWidgetProperty } from '#work/widgetTypeRegistry.ts'

import type { ToviDropdownField } from '../../fields/dropdownField.ts'
import { messageText } from '../../registry/definitions.ts'
import { getOutputCheckTypes } from './checkTypes.ts'
import {
  appendRow,
  appendValue,
  appendWidgetChooser,
  bringsShadow,
  choice,
  keepAsSaved,
  labelField,
  messageChoice,
  registerWidgetMutator,
  showAsInvalid,
  showTooltip,
  textOf,
  widgetDropdownOptions,
} from './widgetShapes.ts'

export function registerPropertyMutators(): void {
  registerWidgetMutator(
    'widget_get_mutator',
    { property: '', widget_type: '', is_any_widget: 'false' },
    shapeGetter,
  )
  registerWidgetMutator(
    'widget_set_mutator',
    { property: 'property', widget_type: '', is_any_widget: 'false' },
    shapeSetter,
  )
  registerWidgetMutator(
    'widget_dropdown_mutator',
    { property: 'property', widget_type: '' },
    shapeDropdown,
  )
}

interface PropertyMutation {
  property: string
  widget_type: string
}
type AccessorMutation = PropertyMutation & { is_any_widget: string }

function shapeGetter(block: BlockSvg, mutation: AccessorMutation): void {
  const { property: key, widget_type: type } = mutation
  const property = getWidgetProperty(type, key)
  if (!property) {
    console.error('WIDGET_GET_MUTATOR getWidgetProperty error', type, key)
    showAsInvalid(block, 'PROPERTY')
    return
  }
  block.set_disabled(false)
  appendWidgetChooser(block, type, mutation.is_any_widget === 'true')
  const words = textOf(type, property.label)
  const keys = property.blockOptions?.getter?.keys ?? []
  if (keys.length > 0) {
    appendRow(block, choice(keyOptions(type, keys)), 'PROPERTY_KEY')
    if (words) appendRow(block, labelField(block, words))
  }
  if (key === '__position') appendRow(block, positionChoice(), 'POSITION_TYPE')
  block.set_field_value(getterText(property, words, keys.length > 0), 'PROPERTY')
  block.set_output(true, getOutputCheckTypes(property.valueType))
  showTooltip(block, type, property.tooltip)
}

function getterText(
  { key, valueType }: WidgetPropertyDescriptor,
  words: string,
  hasKeys: boolean,
): string {
  const of = messageText('WIDGET_OF')
  switch (key) {
    case '__position':
      return of
    case '__opacity':
      return `${of} ${messageText('WIDGET_OPACITY')}`
    case '__visible':
      return messageText('WIDGET_VISIBLE')
    case '__disabled':
      return messageText('WIDGET_DISABLED')
  }
  if (hasKeys) return of
  return valueType === 'boolean' ? ` ${words}` : `${of} ${words}`
}

function shapeSetter(block: BlockSvg, mutation: AccessorMutation): void {
  const { property: key, widget_type: type } = mutation
  const property = getWidgetProperty(type, key)
  if (!property) {
    console.error('WIDGET_SET_MUTATOR getWidgetProperty error', type, key)
    showAsInvalid(block, 'PROPERTY')
    return
  }
  block.set_disabled(false)
  appendWidgetChooser(block, type, mutation.is_any_widget === 'true')
  showTooltip(block, type, property.tooltip)
  if (key === '__visible' || key === '__disabled') {
    shapeSwitch(block, key)
    return
  }
  const set = labelField(block, messageText('WIDGET_SET'))
  block.get_input('WIDGET_ID_CONTAINER')!.insert_field_at(0, set)

  const words = textOf(type, property.label)
  const [of, to] = [messageText('WIDGET_OF'), messageText('WIDGET_SET_TO')]
  const keys = property.blockOptions?.setter?.keys ?? []
  const setLimits = makeLimiter(property)
  if (keys.length > 0) {
    const optOnchange = function (this: ToviDropdownField, chosen: string) {
      const chosenProperty = getWidgetProperty(type, chosen)
      const held = this.source_block?.get_input_target_block('VALUE')
      if (!chosenProperty || !held?.is_shadow()) return
      const { valueType, defaultValue } = chosenProperty
      const field = held.get_field(valueType === 'color' ? 'COLOR' : 'NUM')
      field?.set_value(toText(defaultValue))
      if (valueType === 'number' && field instanceof FieldNumber) setLimits(field, chosenProperty)
    }
    appendRow(block, choice(keyOptions(type, keys), { optOnchange }), 'PROPERTY_KEY')
    appendRow(block, labelField(block, words ? `${words} ${to}` : to))
    block.set_field_value(of, 'PROPERTY')
  } else if (key === '__position') {
    appendRow(block, positionChoice(), 'POSITION_TYPE')
    appendRow(block, labelField(block, to))
    block.set_field_value(of, 'PROPERTY')
  } else {
    const name = key === '__opacity' ? messageText('WIDGET_OPACITY') : words
    block.set_field_value(`${of} ${name} ${to}`, 'PROPERTY')
  }

  const { valueType, dropdown, defaultValue } = property
  if (dropdown) {
    const field = choice(widgetDropdownOptions(type, dropdown))
    field.set_value(toText(defaultValue))
    appendRow(block, field, 'VALUE')
    return
  }
  const text = valueType === 'string' && textOf(type, toText(defaultValue ?? ''))
  const { connection } = appendValue(block, 'VALUE', property, text || defaultValue)
  if (bringsShadow(block, 'VALUE')) return
  // The shadow block is needed now: the limits are its field's.
  connection?.respawn_shadow()
  const field = block.get_shadow_field('VALUE')
  if (valueType !== 'number' || !(field instanceof FieldNumber)) return
  const isLimited = property.validators || ['__position', '__size'].includes(key)
  if (isLimited) setLimits(field, getWidgetProperty(type, keys[0] ?? key))
  if (key === '__opacity') {
    field.set_controller_option({
      type: ControllerType.SLIDER,
      left_text: messageText('opacity.invisible'),
      right_text: messageText('opacity.visible'),
    })
  }
}

/** "Show" or "hide" the widget, "enable" or "disable" it: the choice comes first. */
function shapeSwitch(block: BlockSvg, key: '__visible' | '__disabled'): void {
  const field = key === '__visible' ? visibilityChoice() : abilityChoice()
  block.append_dummy_input('', 0).append_field(field, 'VALUE')
  block.get_input_with_field('PROPERTY')!.remove_field('PROPERTY')
}

const positionChoice = () => messageChoice(['POSITION_X', 'positionX'], ['POSITION_Y', 'positionY'])

export const visibilityChoice = () => messageChoice(['SHOW', 'show'], ['HIDE', 'hide'])
export const abilityChoice = () => messageChoice(['ABLE', 'able'], ['DISABLED', 'disabled'])

/** The properties among which one block lets choose. */
const keyOptions = (type: string, keys: readonly string[]) =>
  keys.flatMap((key): [string, string][] => {
    const property = getWidgetProperty(type, key)
    if (property) return [[textOf(type, property.label), key]]
    console.error('WIDGET_GET_MUTATOR getWidgetProperty error', type, key)
    return []
  })

/** Whether only whole numbers will do is up to the block's own property, the bounds to the chosen one. */
function makeLimiter({ key, validators }: WidgetPropertyDescriptor) {
  const rule = validators?.isInteger
  const isInteger =
    ['__position', '__size'].includes(key) || (typeof rule === 'object' ? rule.value : rule)
  return (field: FieldNumber, chosen: WidgetPropertyDescriptor | undefined) => {
    const isLength = chosen?.key === '__width' || chosen?.key === '__height'
    const min = getValidatorMin(chosen?.validators) ?? (isLength ? 0 : undefined)
    field.set_constraints(min, getValidatorMax(chosen?.validators), isInteger ? 1 : undefined)
  }
}

/** In works of older editors: a choice that stands in an input. */
function shapeDropdown(
  block: BlockSvg,
  { property: key, widget_type: type }: PropertyMutation,
): void {
  const property = getWidgetProperty(type, key)
  if (!property?.dropdown) {
    const problem = property ? 'dropdown is invalid' : 'getWidgetProperty error'
    console.error(`WIDGET_DROPDOWN_MUTATOR ${problem}`, type, key)
    keepAsSaved(block)
    return
  }
  block.set_shadow(true)
  if (block.get_field('VALUE')) return
  const field = choice(widgetDropdownOptions(type, property.dropdown))
  field.set_value(toText(property.defaultValue))
  appendRow(block, field, 'VALUE')
}
