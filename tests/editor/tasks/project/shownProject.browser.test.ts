import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { delay } from '#base/timing.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { serializeProject } from '#editor/project/savedProject.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { startEditor } from '#editor/startEditor.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { loadProjectFile } from '#editor/tasks/backend/works.ts'

import { block, text } from '../../../../samples/source/savedBlocks.ts'
import { startServices } from '../../../services.ts'
import { openWorkInEditor } from '../../openWorkInEditor.ts'
import { open, projectWith, withBlocks } from '../smallProject.ts'

document.body.style.height = '600px'
await startServices()
startEditor()
const workspace = startBlockEditor(document.body)
const isModified = () => editorStore.getState().common.isProjectModified

test('looking at a project changes nothing of it', async () => {
  await openWorkInEditor(await (await fetch('/samples/breathing.json')).json())
  const json = await serializeProject()
  await open({ json })
  await delay(500)
  expect(workspace.get_top_blocks()).toHaveLength(2)
  expect(isModified()).toBe(false)
  expect(await serializeProject()).toEqual(json)
})

test('what somebody types while the shared document comes anew ends without harm', async () => {
  const errors = vi.spyOn(console, 'error')
  const print = (words: string) =>
    withBlocks(block('console_log', { VALUE: text(words) }, { id: 'PRINT' }))
  const getPrinted = () =>
    workspaceManager.getBlockById('PRINT')?.get_shadow_field('VALUE', 'TEXT')?.get_value()
  await open({ json: projectWith([], print('旧')) })
  workspaceManager.getBlockById('PRINT')!.get_shadow_field('VALUE', 'TEXT')!.show_editor()
  await userEvent.keyboard('abc')
  const json = projectWith([], print('新'))
  await dispatchAndWait({ type: 'COLL_SET_DOC', payload: { json } })
  await userEvent.keyboard('def')
  await delay(100)
  expect(getPrinted()).toBe('新')
  expect(errors).not.toHaveBeenCalled()
})

test('a note that somebody is still writing is saved, and he goes on', async () => {
  dispatchEditorAction({ type: 'SET_USER_INFO', payload: { id: 5, nickname: '小满' } })
  await open({ json: projectWith([], withBlocks(block('sleep', {}, { id: 'WAIT' }))) })
  const wait = workspaceManager.getBlockById('WAIT')!
  wait.set_comment_text('')
  wait.comment!.init_svg()
  wait.comment!.focus()
  await userEvent.keyboard('别忘')
  await dispatchAndWait({ type: 'ASYNC_SAVE_PROJECT', payload: {} })
  const saved = await loadProjectFile(editorStore.getState().project.kzbUrl)
  expect(JSON.stringify(saved)).toContain('别忘')
  await userEvent.keyboard('了')
  workspaceManager.selectWorkspaceByScreenId('S')
  expect(workspaceManager.getBlockById('WAIT')!.comment!.get_text()).toBe('别忘了')
})
