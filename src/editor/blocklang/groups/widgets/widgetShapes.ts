// What the shapes of all widgets' blocks have in common.
import escape from 'lodash/escape.js'

import { toText } from '#base/values.ts'
import {
  type BlockSvg,
  create_xml_element,
  type Field,
  type Input,
  type PlainDropdownOption,
  Tamber,
} from '#blocks/tamber.ts'
import type { WidgetDropdownOption } from '#work/widgetTypeDescriptor.ts'
import { getWidgetTypeTitle, translateWidgetText } from '#work/widgetTypeMessages.ts'

import { ToviDropdownField, type ToviDropdownOptions } from '../../fields/dropdownField.ts'
import { messageText } from '../../registry/definitions.ts'
import { getEditorContext } from '../../registry/editorContext.ts'
import {
  describeShape,
  findShape,
  readSavedShape,
  type SavedShape,
  takeSavedShape,
} from '../../registry/savedShape.ts'
import { getInputCheckTypes, type ValueTypes } from './checkTypes.ts'
import { defaultShadowXml } from './defaultShadows.ts'

/**
 * A block's mutation names a type of widget and one of its members; the block takes its shape from
 * what the type says of that member. What isn't told keeps its first value.
 */
export function registerWidgetMutator<Attribute extends string>(
  name: string,
  initial: Readonly<Record<Attribute, string>>,
  updateShape: (
    block: BlockSvg,
    mutation: Readonly<Record<Attribute, string>>,
    element: Element | undefined,
  ) => void,
): void {
  const mutations = new WeakMap<BlockSvg, Record<Attribute, string>>()
  Tamber.extensions.register_mutator(name, {
    take_record(record, json) {
      savedShapes.set(this, readSavedShape(record, json))
    },
    mutationToDom() {
      const mutation = mutations.get(this) ?? initial
      return create_xml_element('mutation', { ...mutation, ...describeShape(this) })
    },
    domToMutation(element?: Element) {
      const shape = findShape(element)
      if (shape) savedShapes.set(this, shape)
      const before = mutations.get(this)
      const mutation: Record<Attribute, string> = { ...(before ?? initial) }
      const attributes = Object.keys(initial) as Attribute[]
      for (const attribute of attributes) {
        mutation[attribute] = element?.getAttribute(attribute) || mutation[attribute]
      }
      mutations.set(this, mutation)
      // Co-editors may tell it again: all rows would come a second time.
      const isShaped = before && attributes.every((name) => before[name] === mutation[name])
      if (!isShaped || this.is_shadow()) updateShape(this, mutation, element)
      savedShapes.delete(this)
    },
  })
}

/** The keys of strangers' widgets may hold any character. */
export function mutationXml(mutation: object): string {
  const attributes = Object.entries(mutation).map(([name, text]) => ` ${name}="${escape(text)}"`)
  return `<mutation${attributes.join('')}></mutation>`
}

/** Of blocks that are just being made. */
const savedShapes = new WeakMap<BlockSvg, SavedShape>()

/** Whether the input gets a saved shadow block in place of its first one, with the limits saved in it. */
export const bringsShadow = (block: BlockSvg, inputName: string): boolean =>
  Boolean(savedShapes.get(block)?.record.shadows[inputName])

/** Whether a block that comes back gave a value before. New blocks don't know. */
export function gaveValueBefore(block: BlockSvg, mutation?: Element): boolean | undefined {
  const data = mutation?.parentElement?.querySelector(':scope > data')
  const mark = data?.textContent ?? block.data
  return mark ? mark === VALUE_MARK : (savedShapes.get(block)?.record.is_output ?? undefined)
}
const VALUE_MARK = 'value'

/** For undo and copies, which bring a block back by its XML. */
export function markKind(block: BlockSvg): void {
  block.data = block.output_connection ? VALUE_MARK : 'statement'
}

/** The widget's type has gone from the work, or it no longer has the member: both may come back. */
export function keepAsSaved(block: BlockSvg): void {
  const shape = savedShapes.get(block)
  if (shape) takeSavedShape(block, shape)
}
export function showAsInvalid(block: BlockSvg, labelName: string): void {
  keepAsSaved(block)
  block.set_disabled(true)
  block.set_field_value(messageText('INVALID_BLOCK'), labelName)
  block.set_colour('#abafb6')
}

/** A text of the type's descriptor in the editor's language. */
export const textOf = (type: string, text = ''): string => translateWidgetText(type, text) ?? ''

/** Unlike a bare text it shows strangers' words as they are, also "%" and "{". */
export const labelField = (block: BlockSvg, text: string): Field =>
  block.field_label_factory({ text })

export const choice = (options: ToviDropdownOptions['options'], more?: ToviDropdownOptions) =>
  new ToviDropdownField({ options, ...more })

/** Texts by the keys of their messages, with the values that they stand for. */
export const messageChoice = (...options: Parameters<typeof messageOption>[]) =>
  choice(options.map((option) => messageOption(...option)))

const messageOption = (
  key: Parameters<typeof messageText>[0],
  value: string,
): PlainDropdownOption => [messageText(key), value]

export const appendRow = (block: BlockSvg, field: Field, name?: string): Input =>
  block.append_dummy_input().append_field(field, name)

/** Into the first row: one of the work's widgets, or a slot for any. */
export function appendWidgetChooser(block: BlockSvg, type: string, isAny: boolean): void {
  const row = block.get_input('WIDGET_ID_CONTAINER')!
  if (!isAny) {
    row.append_field(
      choice(() => getEditorContext().getWidgetListByType(type)),
      'WIDGET_ID',
    )
    return
  }
  row.append_field(labelField(block, getWidgetTypeTitle(type)))
  const place = block.inputList.indexOf(row) + 1
  block.append_value_input('WIDGET_ID', place, undefined, '<empty type="widget_any_id"></empty>')
}

/** An input for a value of the type, with a shadow block to type or choose one. */
export function appendValue(
  block: BlockSvg,
  name: string,
  { valueType, checkType }: { valueType: ValueTypes; checkType?: ValueTypes | undefined },
  defaultValue: unknown,
): Input {
  const check = getInputCheckTypes(valueType, checkType)
  // Lists can't be typed in.
  const isTyped = check.some((type) => type !== 'Array' && type !== 'Object')
  const shadow = isTyped ? defaultShadowXml(valueType, defaultValue) : undefined
  return block.append_value_input(name, undefined, undefined, shadow).set_check(check)
}

export function widgetDropdownOptions(
  type: string,
  items: readonly WidgetDropdownOption[],
): PlainDropdownOption[] {
  return items.map(({ label: key, value, image, isHideFieldImage }) => {
    const option = [textOf(type, key) || key, toText(value)] as const
    if (!image) return [...option]
    return [
      ...option,
      { src: image, width: 30, height: 30, margin_right: 4, is_hide: isHideFieldImage },
    ]
  })
}

export function showTooltip(block: BlockSvg, type: string, tooltip: string | undefined): void {
  if (tooltip) block.set_tooltip(textOf(type, tooltip))
}
