import { expect, test, vi } from 'vitest'

import { loadProgramRules } from '#editor/blocklang/checks/generatedCode.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import * as Tovi from '#player/operations.ts'

import { block, type SavedBlock, savedBlocks, text } from '../../../samples/source/savedBlocks.ts'
import { openWork, runProgram, screenRecord, watchLog } from '../../player/openWork.ts'

registerBlockLanguage()
await loadProgramRules()
const screenList = ['SCREEN_A', 'SCREEN_B'].map((id) => screenRecord({ id }))
const print = (words: string) => block('console_log', { VALUE: text(words) })

function openProject(...screens: (SavedBlock | SavedBlock[])[][]) {
  const records = screens.map((stacks, index) => {
    const screenId = screenList[index]!.id
    const workspaceJson = savedBlocks(...stacks)
    return [screenId, { screenId, workspaceJson, workspaceOffset: { x: 0, y: 0 } }]
  })
  workspaceManager.replaceWorkspaces(Object.fromEntries(records))
}

test('all screens make one program, in which each has functions of its own', async () => {
  const greet = (words: string) => [
    block('procedures_2_defnoreturn', { NAME: '问好', STACK: [print(words)] }),
    block('screen_on_open', { DO: [block('procedures_2_callnoreturn', { NAME: '问好' })] }),
    [print('a loose stack never runs')],
  ]
  openProject(greet('早上好'), greet('晚上好'))
  const program = workspaceManager.generateAllWorkspaceCodes(screenList, true)
  openWork([], { screenList, initialScreenId: 'SCREEN_A' })
  const log = watchLog()
  runProgram(program)
  Tovi.emitScreenOpen('SCREEN_B', '')
  Tovi.emitScreenOpen('SCREEN_A', '')
  await expect.poll(() => log.map(({ message }) => message.trim())).toEqual(['晚上好', '早上好'])
  expect(() => workspaceManager.generateAllWorkspaceCodes([])).toThrow('Screen not exists')
})

test.each([
  ['nobody knows', block('gone_block', {}, { id: 'BROKEN' })],
  [
    'makes no program',
    block('controls_for', { VALUE: 5, FROM: 1, TO: 3, BY: 1, DO: [print('a')] }, { id: 'BROKEN' }),
  ],
])('a block that %s is named, on whatever screen it stands', (_, broken) => {
  vi.spyOn(console, 'error').mockReturnValue()
  openProject([print('a')], [block('screen_on_open', { DO: [print('b'), broken, print('c')] })])
  let error: unknown
  try {
    workspaceManager.generateAllWorkspaceCodes(screenList)
  } catch (thrown) {
    error = thrown
  }
  expect(error).toMatchObject({ message: 'brokenBlock', screenId: 'SCREEN_B', blockId: 'BROKEN' })
})

test('one function that can not be read leaves the project open', () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  openProject([block('procedures_2_defnoreturn', { STACK: [] }), print('a')], [print('b')])
  expect(error).toHaveBeenCalled()
  expect(Object.keys(workspaceManager.getWorkspacesRecord())).toEqual(['SCREEN_A', 'SCREEN_B'])
})

test('the saved blocks of all screens can be asked', () => {
  openProject([block('room_send_message', { WIDGET_ID: 'w' })], [])
  expect(workspaceManager.hasCloudBlock()).toBe(true)
  expect(workspaceManager.hasCloudBlock('cloudDB')).toBe(false)
  expect(workspaceManager.checkOtherScreenFieldValueIsSelected('WIDGET_ID', 'w')).toEqual([
    'SCREEN_A',
  ])
  expect(workspaceManager.isEmptyWorkspace('SCREEN_A', 'SCREEN_B')).toBe(true)
  expect(workspaceManager.isEmptyWorkspace('SCREEN_B', 'SCREEN_A')).toBe(false)
})
