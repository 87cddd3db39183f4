import { beforeAll, beforeEach, expect, test, vi } from 'vitest'

import { delay } from '#base/timing.ts'
import { SyncedState } from '#editor/coedit/clientStates.ts'

import { SharedWork } from '../../../../stand-ins/services/sharedWork.ts'
import { make_dice } from '../../../blocks/dice.ts'
import type { Editor } from './editorWindow.ts'
import { openEditor } from './openEditor.ts'

let work: SharedWork
let ann: Editor
let ben: Editor

beforeAll(async () => {
  ann = await openEditor()
  ben = await openEditor()
})

beforeEach(async () => {
  work = new SharedWork()
  const workspaceJson = { blocks: {}, connections: {}, comments: {} }
  work.doc = { tamber: { A: { screenId: 'A', workspaceJson, workspaceOffset: { x: 0, y: 0 } } } }
  await Promise.all([ann.join(work, 1), ben.join(work, 2)])
})

/** Until each has told all and heard all. */
const settle = () =>
  expect
    .poll(() =>
      [ann, ben].every(({ coEditSession: { client } }) => {
        const isSynced = client!.state.constructor.name === SyncedState.name
        return isSynced && client!.revision === work.history.length
      }),
    )
    .toBe(true)

test('what one person does shows at the other, whose screen is never loaded anew', async () => {
  const roll = make_dice(5)
  const clear = vi.spyOn(ben.workspace, 'clear')
  const complain = vi.spyOn(ben.console, 'error')
  const expectSame = async () => {
    await settle()
    expect(ben.read()).toEqual(ann.read())
  }
  ann.makeEachForm(roll)
  await expectSame()
  ann.edit(() => {
    for (const block of ann.workspace.get_all_blocks()) ann.change(block, roll)
  })
  await expectSame()
  ann.edit(() => ann.workspace.clear())
  await expectSame()
  for (let step = 0; step < 150; step++) {
    ann.editSomething(roll)
    if (roll(5) === 0) ann.workspace.undo(false)
    await delay(roll(20))
  }
  await expectSame()
  expect(clear).not.toHaveBeenCalled()
  expect(complain).not.toHaveBeenCalled()
})

test.each([1, 2, 3])('two people who edit one screen end with the same: seed %d', async (seed) => {
  const roll = make_dice(seed * 7919)
  for (let step = 0; step < 150; step++) {
    const editor = roll(2) ? ann : ben
    editor.editSomething(roll)
    await delay(roll(30))
  }
  await settle()
  expect(ben.read()).toEqual(ann.read())
  expect(ann.coEditSession.getDoc()).toEqual(work.doc)
  expect(ben.coEditSession.getDoc()).toEqual(work.doc)
})
