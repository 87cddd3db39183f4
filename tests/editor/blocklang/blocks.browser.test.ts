import { expect, test } from 'vitest'

import { Tamber } from '#blocks/tamber.ts'
import { getBlockSnippetGenerator, getBlockXMLRecord } from '#editor/blocklang/blockLanguage.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'

registerBlockLanguage()
const workspace = Tamber.inject(document.body)
const toolbox = getBlockXMLRecord()

/** Gives the blocks that one gets by dragging the type's entries out of the toolbox. */
function takeFromToolbox(type: string) {
  workspace.clear(false)
  const xml = `<xml xmlns="http://www.w3.org/1999/xhtml">${toolbox[type]}</xml>`
  const blocks = Tamber.utils.string_to_dom(xml)!.querySelectorAll(':scope > block')
  return Array.from(blocks, (block) => Tamber.xml.dom_to_block(block, workspace))
}

test.each(Object.keys(toolbox))(
  '%s comes out of the toolbox, compiles, and is saved and read back the same',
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

test('what a print block loses by its "−" comes back with undo', () => {
  const [block] = takeFromToolbox('console_log')
  const inputs = () => block!.inputList.map(({ name }) => name).filter(Boolean)
  const held = workspace.new_block('math_number')
  held.draw_stack()
  const press = (button: 'addMutation' | 'removeMutation') => {
    Tamber.events.set_group(true)
    block![button]!(undefined)
    Tamber.events.set_group(false)
  }
  const buttons = ['MUTATE_REMOVE_BUTTON', 'MUTATE_ADD_BUTTON']
  press('addMutation')
  press('addMutation')
  expect(inputs()).toEqual(['VALUE', 'VALUE0', 'VALUE1', ...buttons])
  block!.get_input('VALUE0')!.connection!.connect(held.output_connection!)
  block!.get_shadow_field('VALUE1', 'TEXT')!.set_value('你好')
  press('removeMutation')
  press('removeMutation')
  expect(inputs()).toEqual(['VALUE', 'MUTATE_ADD_BUTTON'])
  expect(held.get_parent()).toBeUndefined()
  workspace.undo(false)
  workspace.undo(false)
  expect(inputs()).toEqual(['VALUE', 'VALUE0', 'VALUE1', ...buttons])
  expect(held.get_parent()?.id).toBe(block!.id)
  expect(block!.get_shadow_field_value('VALUE1', 'TEXT')).toBe('你好')
})
