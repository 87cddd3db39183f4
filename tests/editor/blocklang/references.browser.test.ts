/*
 * Checks how blocks follow the things they name when variables, screens or document keys are
 * renamed or removed. The store holds a project with one screen and two variables, and the
 * workspace holds blocks that refer to them by id. Each test calls a refresher and then reads the
 * fields, where the saved value and the shown text can change apart from each other.
 */
import { beforeEach, expect, test } from 'vitest'

import { Tamber } from '#blocks/tamber.ts'
import { getBlockTemplate } from '#editor/blocklang/blockConfigs.ts'
import {
  clearFieldReferences,
  renameDocKeyFields,
  renameFieldReferences,
  renameScreenReferences,
  setCloudDocKeyField,
} from '#editor/blocklang/references/refreshers.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import {
  replaceProject,
  setProjectCurrentScreenIndex,
  setProjectModified,
} from '#editor/store/actions/creators.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'

import { block, type SavedBlock, savedBlocks } from '../../../samples/source/savedBlocks.ts'

startBlockEditor(document.body)
const variable = (id: string, name: string) => ({ id, name, defaultValue: 0, value: 0 })
/**
 * Made once, as the blocks refer to its id; the project around it is put back before each test.
 */
const home = {
  ...createScreenRecord('首页'),
  primitiveVariables: [variable('v1', '次数'), variable('v2', '分数')],
}

beforeEach(() => {
  const project = {
    screens: [home],
    title: '',
    globalVariableList: [],
    globalArrayList: [],
    globalObjectList: [],
    globalWidgetIds: [],
  }
  dispatchEditorAction(replaceProject(project))
  dispatchEditorAction(setProjectCurrentScreenIndex(0))
})

/**
 * Clears the earlier data first, since all tests show their blocks under the same screen id.
 */
function show(...blocks: SavedBlock[]) {
  workspaceManager.clearAll()
  workspaceManager.addWorkspaceData({ screenId: home.id, workspaceJson: savedBlocks(...blocks) })
  workspaceManager.selectWorkspaceByScreenId(home.id)
}
/**
 * Returns the saved value and then the shown text. A rename should change the second and leave the
 * first.
 */
const read = (id: string, name: string) => {
  const field = workspaceManager.getField(id, name)!
  return [field.get_value(), field.get_text()]
}

test('blocks follow the name of a variable, and ask anew when it is gone', () => {
  // Each block gets the id of its variable, so one name finds both.
  const [a, b] = ['v1', 'v2'].map((VAR) => block('variables_get', { VAR }, { id: VAR }))
  show(a!, b!)
  renameFieldReferences('PRIMITIVE', 'v1', '次')
  expect([read('v1', 'VAR'), read('v2', 'VAR')]).toEqual([
    ['v1', '次'],
    ['v2', '分数'],
  ])
  clearFieldReferences('PRIMITIVE', 'v2')
  // The cleared field falls back to the placeholder and shows a question mark, while the other
  // block keeps its variable.
  expect([read('v1', 'VAR'), read('v2', 'VAR')]).toEqual([
    ['v1', '次'],
    ['DROPDOWN_PLACEHOLDER_OPTION_VALUE', '?'],
  ])
})

test('when something that blocks name has gone, undo takes back the step before that', () => {
  const number = block('math_number', { NUM: '1' }, { id: 'number' })
  show(number, block('variables_get', { VAR: 'v1' }, { id: 'a' }))
  workspaceManager.getField('number', 'NUM')!.set_value('2')
  // Setting the number may already have marked the project as modified. The mark is taken off to
  // show that clearing a reference sets it as well.
  dispatchEditorAction(setProjectModified(false))
  clearFieldReferences('PRIMITIVE', 'v1')
  expect(editorStore.getState().common.isProjectModified).toBe(true)
  Tamber.mainWorkspace!.undo(false)
  // The one undo goes to the number, from 2 back to 1, and the cleared field stays cleared. If
  // clearing were an undo step, the undo would bring back the name of a variable that is gone.
  expect([read('number', 'NUM')[0], read('a', 'VAR')[1]]).toEqual(['1', '?'])
})

test('pasted on another screen, a block leaves the widget and the variable of its old one alone', () => {
  show()
  const paste = (xml: string, name: string) => {
    const { children } = Tamber.utils.string_to_dom(`<xml>${xml}</xml>`)!
    Tamber.mainWorkspace!.paste(children[0], { x: 0, y: 0 })
    // The pasted block is the newest in the workspace, so it comes last in the list.
    const { id } = Tamber.mainWorkspace!.get_all_blocks().at(-1)!
    return read(id, name)
  }
  // The template names a widget that the home screen doesn't have, so its field has to ask anew.
  const [event = ''] = getBlockTemplate('NEW_BUTTON_WIDGET', 'NEW_BUTTON_WIDGET_1', false)
  expect(paste(event, 'WIDGET_ID')).toEqual(['?', '?'])
  const getVariable = (id: string) =>
    `<block type="variables_get" id="${id}"><field name="VAR">${id}</field></block>`
  expect(paste(getVariable('elsewhere'), 'VAR')).toEqual(['?', '?'])
  // v1 exists on this screen, so the pasted block keeps it. Only references that lead nowhere are
  // dropped.
  expect(paste(getVariable('v1'), 'VAR')).toEqual(['v1', '次数'])
})

test('blocks follow the title of a screen', () => {
  show(block('screen_input', { SCREEN_ID: home.id }, { id: 'S' }))
  renameScreenReferences(home.id, '主页')
  // The saved value is still the id of the screen, and only the shown title is new.
  expect(read('S', 'SCREEN_ID')).toEqual([home.id, '主页'])
})

test('keys of documents belong to the widget that the block around them names', () => {
  const text = (name: string) => ({ type: 'field_input', name, text: '' })
  // The blocks get plain text fields, which accept any key, so the test needs no real document
  // widgets with keys.
  Tamber.define_blocks_with_json_array([
    ...['cloud_document_all_key_field_dropdown', 'local_document_all_key_field_dropdown'].map(
      (type) => ({ type, message0: '%1', args0: [text('DOC_KEYS')], output: true as const }),
    ),
    {
      type: 'document',
      message0: '%1 %2',
      args0: [text('WIDGET_ID'), { type: 'input_value', name: 'KEY' }],
      previousStatement: true,
    },
  ])
  const inDocument = (WIDGET_ID: string, place: 'cloud' | 'local', DOC_KEYS = 'k1') => {
    const type = `${place}_document_all_key_field_dropdown`
    // The id keeps the first key even after the field has changed, so a block can still be found
    // by what it started with.
    const key = block(type, { DOC_KEYS }, { id: `${place} ${WIDGET_ID} ${DOC_KEYS}` })
    return block('document', { WIDGET_ID, KEY: key })
  }
  show(
    inDocument('A', 'cloud'),
    inDocument('A', 'cloud', 'k2'),
    inDocument('B', 'cloud'),
    inDocument('A', 'local'),
  )
  // The keys trade places, so each field may be replaced only once. Replacing k1 and then k2 one
  // after the other would turn the first field back into k1.
  const swapped = new Map([
    ['k1', 'k2'],
    ['k2', 'k1'],
  ])
  setCloudDocKeyField('A', swapped)
  // Cloud keys are not meant here: the cloud block that has just received k1 must keep it, and
  // only the local block of A takes the new name.
  renameDocKeyFields('A', [{ id: 'k1', key: '姓名' }])
  const ids = ['cloud A k1', 'cloud A k2', 'cloud B k1', 'local A k1']
  // The cloud keys of A are swapped, B is untouched although it has the same key, and the local
  // key of A has been renamed.
  expect(ids.map((id) => read(id, 'DOC_KEYS')[0])).toEqual(['k2', 'k1', 'k1', '姓名'])
})
