// Short forms for block definitions. Keys of texts and colours are checked by the compiler.
import {
  type BlockColourKey,
  type BlockDefinition,
  type BlockDefinitionArg,
  type DropdownOptions,
  i18n,
  type MessageKey,
  Tamber,
} from '#blocks/tamber.ts'

import type { ToviDropdownArg } from '../fields/dropdownField.ts'
import type { BlockMessageKey } from '../messages/blockMessages.ts'
import type { HatPicture } from '../messages/hatPictures.ts'

type Key = BlockMessageKey | MessageKey
type Colour = BlockColourKey | 'PARAM_BLOCK_COLOR' | 'TEXT_HUE' | `#${string}`
type Definition = Omit<BlockDefinition, 'type'>

/** The key of a text, a text that begins with a slot ("%1 %2"), or none. */
type Message = Key | `%${string}` | ''

/** Refers to a text: for tooltips, further rows and the labels of fixed options. */
export const message = (key: Key): string => i18n(key)

/** The text itself, for whatever is read after the messages are in place. */
export const messageText = (key: Key): string => Tamber.Msg[key] ?? ''

/** The keys in `more` come on top, or win. */
export const statement = (
  colour: Colour,
  text: Message,
  args?: BlockDefinitionArg[],
  more?: Definition,
): Definition => ({
  ...shape(colour, text, args),
  previousStatement: true,
  nextStatement: true,
  ...more,
})

/** An output of `true` fits into every input. */
export const expression = (
  colour: Colour,
  text: Message,
  args: BlockDefinitionArg[],
  output: true | string | string[],
  more?: Definition,
): Definition => ({ ...shape(colour, text, args), output, ...more })

/** Begins a handler: nothing stands above it. The picture at its edge is the slot %1. */
export const hat = (
  colour: Colour,
  text: Message,
  picture: HatPicture,
  args: BlockDefinitionArg[],
  more?: Definition,
): Definition => ({ ...shape(colour, text, [iconField(picture), ...args]), ...more })

/** A block without connections: its mutator makes them. */
export const shape = (
  colour: Colour,
  text: Message,
  args0: BlockDefinitionArg[] = [],
  more?: Definition,
): Definition => ({
  message0: text === '' || text.startsWith('%') ? text : i18n(text),
  args0,
  inputsInline: true,
  colour: colour.startsWith('#') ? colour : i18n(colour),
  ...more,
})

export const valueInput = (
  name: string,
  check?: string | string[],
  more?: Partial<BlockDefinitionArg>,
): BlockDefinitionArg => ({ type: 'input_value', name, ...(check && { check }), ...more })

/** Blocks that require the context work nowhere else. */
export const statementInput = (name: string, provided_context?: string): BlockDefinitionArg => ({
  type: 'input_statement',
  name,
  ...(provided_context && { provided_context }),
})

/** A word that the block's mutator may change. */
export const label = (name: string, text = ''): BlockDefinitionArg => ({
  type: 'field_label',
  name,
  text,
})

/** Ends a row. */
export const dummyInput = (name?: string): BlockDefinitionArg => ({
  type: 'input_dummy',
  ...(name && { name }),
})

export const dropdown = (
  name: string,
  options: DropdownOptions,
  more?: Partial<ToviDropdownArg>,
): ToviDropdownArg => ({ type: 'field_tovi_dropdown', custom: true, name, options, ...more })

/** Its options are asked of the editor. */
export const editorDropdown = (
  name: string,
  advancedOptions: DropdownOptions,
): ToviDropdownArg => ({
  type: 'field_tovi_dropdown',
  custom: true,
  name,
  advancedOptions,
})

const iconField = (picture: HatPicture): BlockDefinitionArg => ({
  alt: '*',
  src: `%{TMB_${picture}}`,
  type: 'field_icon',
  is_head: true,
})
