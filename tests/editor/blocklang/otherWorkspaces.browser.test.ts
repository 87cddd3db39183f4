// Pages take the blocks away for a while, and show others beside them.
import { beforeEach, expect, test, vi } from 'vitest'

import { Tamber } from '#blocks/tamber.ts'
import { toolboxManager } from '#editor/blocklang/toolbox/toolboxManager.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { OTAdapter } from '#editor/coedit/blocks/adapter.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'

import { block, savedBlocks, text } from '../../../samples/source/savedBlocks.ts'
import { pressMouseOn } from '../../mouse.ts'

/**
 * The editor needs an element with a height of its own, since an empty div would have none.
 */
const addPlace = (height: string) => {
  const place = document.body.appendChild(document.createElement('div'))
  place.style.height = height
  return place
}
const place = addPlace('400px')

const print = block('console_log', { VALUE: text('你好') }, { id: 'PRINT' })
const wait = block('sleep', { SECONDS: 1 }, { id: 'WAIT' })
/**
 * Lists the block types of each screen, in the order A, B. It reads the saved record, so it works
 * while no workspace is on the page.
 */
const savedTypes = () =>
  Object.values(workspaceManager.getWorkspacesRecord()).map(({ workspaceJson }) =>
    Object.values(workspaceJson.blocks).map(({ type }) => type),
  )
/**
 * Looks the field up anew on each call, because starting again replaces the block objects and an
 * old field would belong to a workspace that is gone.
 */
const sayField = () => workspaceManager.getBlockById('PRINT')!.get_shadow_field('VALUE', 'TEXT')!

let workspace: ReturnType<typeof startBlockEditor>
// The editor is started before the data is replaced, and screen A is selected last, so each test
// begins with PRINT on show.
beforeEach(() => {
  workspace = startBlockEditor(place)
  workspaceManager.replaceWorkspaces({
    A: { screenId: 'A', workspaceJson: savedBlocks(print), workspaceOffset: { x: 0, y: 0 } },
    B: { screenId: 'B', workspaceJson: savedBlocks(wait), workspaceOffset: { x: 0, y: 0 } },
  })
  workspaceManager.selectWorkspaceByScreenId('A')
})

// Starting again must work both after a dispose and on top of blocks that still run.
test.each([
  ['taken away first', () => workspace.dispose()],
  ['where they were', () => {}],
])('blocks that start again, %s, are the same, with what was typed and its undo', (_, leave) => {
  const warn = vi.spyOn(console, 'warn')
  sayField().show_editor()
  // The text is typed but the field's editor is never closed, so leaving has to keep a change that
  // is still under way.
  sayField().html_input!.value = '再见'
  sayField().html_input!.dispatchEvent(new Event('input', { bubbles: true }))
  leave()
  expect(savedTypes()).toEqual([
    ['text', 'console_log'],
    ['sleep', 'math_number'],
  ])
  workspace = startBlockEditor(place)
  workspaceManager.selectWorkspaceByScreenId('A')
  // The earlier blocks must make room: a second injection in the same place would leave two.
  expect(place.querySelectorAll('.injectionDiv')).toHaveLength(1)
  expect(sayField().get_value()).toBe('再见')
  // The undo history has to outlive the restart, and the typing counts as one step in it.
  workspace.undo(false)
  expect(sayField().get_value()).toBe('你好')
  expect(warn).not.toHaveBeenCalled()
})

test('a screen can be chosen while the blocks are away', () => {
  workspace.dispose()
  workspaceManager.selectWorkspaceByScreenId('B')
  workspace = startBlockEditor(place)
  workspaceManager.selectWorkspaceByScreenId('A')
  // Screen B was chosen with no workspace there to show it. Its blocks must still be in the record
  // after the editor started and moved on to A.
  expect(savedTypes()[1]).toEqual(['sleep', 'math_number'])
})

test('blocks beside those of the work, as in a help text, change nothing of it', async () => {
  const json = () => workspaceManager.getCurrentScreenWorkspaceData()!.getWorkspaceJson()
  const told = vi.fn<(ops: unknown[]) => void>()
  const adapter = new OTAdapter(json, told)
  // Injected after the editor, as a second, read-only workspace with blocks of its own.
  const other = Tamber.inject(addPlace('200px'), { readOnly: true })
  Tamber.json.json_to_workspace(savedBlocks(block('sleep', { SECONDS: 3 })), other)
  adapter.start()
  sayField().focus()
  sayField().show_editor()
  sayField().html_input!.value = '再见'
  sayField().html_input!.dispatchEvent(new Event('input', { bubbles: true }))
  const release = await pressMouseOn(other.get_top_blocks()[0]!.svg_path)
  await release()
  // A press makes the other workspace the main one. What follows shows that the toolbox, the
  // record and the choice of a screen don't go by that global.
  expect(Tamber.mainWorkspace).toBe(other)
  // Flattening twice, over calls and their arguments, leaves the single ops. Exactly one is
  // expected, the typed text; making and pressing the other blocks must add none.
  expect(told.mock.calls.flat(2)).toEqual([expect.arrayContaining(['blocks'])])
  adapter.stop()
  expect(toolboxManager.getToolbox()).toBe(workspace.get_toolbox())
  expect(savedTypes()[0]).toEqual(['text', 'console_log'])
  workspaceManager.selectWorkspaceByScreenId('B')
  // Switching the screen of the work must not clear the other workspace, which still holds its
  // sleep block and the number in it.
  expect(other.get_all_blocks()).toHaveLength(2)
  other.dispose()
})
