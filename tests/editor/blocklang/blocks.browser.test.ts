import { expect, test } from 'vitest'

import { type BlockSvg, Tamber } from '#blocks/tamber.ts'
import { getBlockTemplate } from '#editor/blocklang/blockConfigs.ts'
import { getBlockSnippetGenerator, getBlockXMLRecord } from '#editor/blocklang/blockLanguage.ts'
import { getBlockProfileList } from '#editor/blocklang/registry/profiles.ts'
import { registerEditorProcedureBlocks } from '#editor/blocklang/toolbox/procedureDialogs.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'

registerBlockLanguage()
const workspace = Tamber.inject(document.body)
registerEditorProcedureBlocks(workspace)
const toolbox: Record<string, string> = {
  ...getBlockXMLRecord(),
  SCREEN: getBlockTemplate('SCREEN', '', false).join(''),
}

/** Gives what one gets by dragging the type's entries out of the toolbox. */
function takeFromToolbox(type: string) {
  workspace.clear(false)
  const entry = toolbox[type] ?? `<block type="${type}"></block>`
  const xml = `<xml xmlns="http://www.w3.org/1999/xhtml">${entry}</xml>`
  const blocks = Tamber.utils.string_to_dom(xml)!.querySelectorAll(':scope > block')
  return Array.from(blocks, (block) => Tamber.xml.dom_to_block(block, workspace))
}

// The toolbox offers a call only for a function that the work has.
const isCall = (type: string) => /^procedures_2_call/.test(type)
// A block that the toolbox never offers may still lie in works, or come with another.
const bareTypes = getBlockProfileList().flatMap(({ type, mutator }) => (mutator ? [] : [type]))
const types = new Set([...Object.keys(toolbox), ...bareTypes])

test.each([...types].filter((type) => !isCall(type)))(
  '%s can be made, compiles, and is saved and read back the same',
  (type) => {
    takeFromToolbox(type)
    const saved = Tamber.json.workspace_to_json(workspace)
    workspace.clear(false)
    Tamber.json.json_to_workspace(saved, workspace)
    expect(Tamber.json.workspace_to_json(workspace)).toEqual(saved)
    const program = getBlockSnippetGenerator().workspaceToCode(saved)
    // oxlint-disable-next-line typescript/no-implied-eval -- reading program text is the point
    expect(() => new Function(`'use strict'; async () => {${program}}`)).not.toThrow()
  },
)

const inputsOf = ({ inputList }: BlockSvg) => inputList.map(({ name }) => name).filter(Boolean)

function press(block: BlockSvg, button: 'addMutation' | 'removeMutation'): void {
  Tamber.events.set_group(true)
  block[button]!(undefined)
  Tamber.events.set_group(false)
}
const add = (block: BlockSvg) => press(block, 'addMutation')
const remove = (block: BlockSvg) => press(block, 'removeMutation')
const choose = (value: string, field: string) => (block: BlockSvg) =>
  block.get_field(field)!.set_value(value)

test.each([
  ['array_remove_item', choose('allItem', 'ITEM_POS'), ['ARRAY']],
  ['lists_replace', choose('lastItem', 'ITEM_POS'), ['ARRAY', 'VALUE']],
  ['math_trig', choose('ASIN', 'OP'), ['NUM']],
  ['text_slice', add, ['STRING', 'NUM0', 'CONTENT_TO', 'NUM1', 'TITLE_TAIL', 'MUTATE_BUTTON']],
  [
    'object_create',
    add,
    ['TITLE', 'KEY0', 'VALUE0', 'KEY1', 'VALUE1', 'MUTATE_REMOVE_BUTTON', 'MUTATE_ADD_BUTTON'],
  ],
  ['object_create', remove, ['TITLE', 'MUTATE_ADD_BUTTON']],
])('%s changes its shape for good, and back with undo', (type, change, inputs) => {
  const [block] = takeFromToolbox(type)
  block!.get_shadow_field('INDEX')?.set_value('3')
  const look = () => ({
    inputs: inputsOf(workspace.get_top_blocks()[0]!),
    program: getBlockSnippetGenerator().workspaceToCode(Tamber.json.workspace_to_json(workspace)),
  })
  const before = look()
  change(block!)
  const after = look()
  expect(after.inputs).toEqual(inputs)
  workspace.undo(false)
  expect(look()).toEqual(before)
  workspace.undo(true)
  expect(look()).toEqual(after)
  block!.dispose()
  workspace.undo(false)
  expect(look()).toEqual(after)
})

test.each([
  ['console_log', ['VALUE0', 'VALUE1']],
  ['object_create', ['KEY1', 'VALUE1']],
])('a block in an input that %s loses comes back with undo', (type, [name, other]) => {
  const [block] = takeFromToolbox(type)
  const held = workspace.new_block('math_number')
  held.draw_stack()
  while (!block!.get_input(other!)) add(block!)
  const inputs = inputsOf(block!)
  block!.get_input(name!)!.connection!.connect(held.output_connection!)
  while (block!.get_input(name!)) remove(block!)
  expect(held.get_parent()).toBeUndefined()
  while (!block!.get_input(other!)) workspace.undo(false)
  expect(inputsOf(block!)).toEqual(inputs)
  expect(held.get_parent()?.id).toBe(block!.id)
})

test.each([
  ['console_log', 'VALUE0', 'TEXT'],
  ['object_create', 'KEY1', 'TEXT'],
  ['object_create', 'VALUE1', 'NUM'],
])('what one has typed into an input that %s loses comes back with undo', (type, name, field) => {
  const [block] = takeFromToolbox(type)
  add(block!)
  block!.get_shadow_field(name, field)!.set_value('你好')
  remove(block!)
  add(block!)
  expect(block!.get_shadow_field_value(name, field)).not.toBe('你好')
  workspace.undo(false)
  workspace.undo(false)
  expect(block!.get_shadow_field_value(name, field)).toBe('你好')
})
