/*
 * Opens the dialogs for renaming a function and for adding a parameter, and plays the user by
 * calling what the dialogs put into the editor's store. A dialog leaves its validator and
 * callbacks there and returns a promise, which settles once one of the callbacks is called. The
 * screen with its two functions is set up once and shared by all tests.
 */
import { expect, test } from 'vitest'

import {
  showAddParameterDialog,
  showProcedureRenameDialog,
} from '#editor/blocklang/toolbox/procedureDialogs.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { editorStore } from '#editor/store/editorStore.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'

const param = block('procedures_2_stable_parameter', { param_name: 'x' })
const define = (name: string, id: string) =>
  block('procedures_2_defnoreturn', { NAME: name, PARAMS0: param, STACK: [] }, { id })
workspaceManager.addWorkspaceData({
  screenId: 'SCREEN_1',
  workspaceJson: savedBlocks(define('计算', 'F'), define('画', 'G')),
})
workspaceManager.selectWorkspaceByScreenId('SCREEN_1')
const getDialog = () => editorStore.getState().block.commonInputDialog

// The validator returns the key of a message, or undefined for a good name. The function's own
// name 计算 is allowed, while 画 belongs to the other function. "Functions" passes, as only the exact
// word "function" is reserved.
test.each([
  ['画圆', undefined],
  ['Functions', undefined],
  ['计算', undefined],
  ['', 'emptyProcedureName'],
  ['画', 'procedureNameExists'],
  ['2次', 'invalidVariableFirstChar'],
  ['_a', 'invalidVariableFirstChar'],
  ['a-b', 'invalidVariableName'],
  ['function', 'preservedProcedureName'],
])('a function may be called "%s", or the dialog says %s', (name, fault) => {
  // Nobody answers this dialog, so its promise stays open and is left alone on purpose.
  void showProcedureRenameDialog('F')
  expect(getDialog().validator?.(name)).toBe(fault)
})

// Confirming the old name counts as no change and gives undefined, so callers needn't compare the
// names.
test.each([
  ['画圆', '画圆'],
  ['计算', undefined],
])('"%s" as the new name of a function gives %s', async (typed, name) => {
  const answer = showProcedureRenameDialog('F')
  expect(getDialog()).toMatchObject({ defaultValue: '计算', maxLength: 20 })
  getDialog().confirmCallback?.(typed)
  expect(await answer).toBe(name)
})

test('a parameter gets a name that the function does not have yet', async () => {
  const answer = showAddParameterDialog('F')
  expect(getDialog().validator?.('x')).toBe('parameterExists')
  expect(getDialog().validator?.('y')).toBeUndefined()
  // Cancelling settles the promise with undefined instead of rejecting it.
  getDialog().cancelCallback?.()
  expect(await answer).toBeUndefined()
  await expect(showAddParameterDialog('GONE')).rejects.toThrow(
    'Trying to add param to undefined procedure',
  )
})
