import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'

import { SharedWork } from '../../../../stand-ins/services/sharedWork.ts'
import { make_dice } from '../../../blocks/dice.ts'
import type { Editor } from './editorWindow.ts'
import { openEditor } from './openEditor.ts'

/** More of them, and others, while you build: VITE_RUNS=100 VITE_SEED=5000 */
const { VITE_RUNS = 4, VITE_SEED = 0 } = import.meta.env as Record<string, string | undefined>

let work: SharedWork
let ann: Editor
let ben: Editor

beforeAll(async () => {
  ann = await openEditor()
  ben = await openEditor()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
})
afterAll(() => void vi.useRealTimers())

async function share(seed: number): Promise<void> {
  work = new SharedWork()
  const workspaceJson = { blocks: {}, connections: {}, comments: {} }
  work.doc = { tamber: { A: { screenId: 'A', workspaceJson, workspaceOffset: { x: 0, y: 0 } } } }
  const roll = make_dice(seed)
  const joining = Promise.all([ann.join(work, roll), ben.join(work, roll)])
  await pass(1000)
  await joining
}

async function pass(ms: number): Promise<void> {
  for (let passed = 0; passed < ms; passed++) {
    vi.advanceTimersByTime(1)
    // Messages are handled in promises, one after another.
    for (let turn = 0; turn < 20; turn++) await Promise.resolve()
  }
}

const readShared = () =>
  (work.doc as unknown as { tamber: WorkspacesRecord }).tamber.A!.workspaceJson

test('what one person does shows at the other, whose screen is never loaded anew', async () => {
  const roll = make_dice(5)
  await share(5)
  const clear = vi.spyOn(ben.workspace, 'clear')
  const complain = vi.spyOn(ben.console, 'error')
  const expectSame = async () => {
    await pass(500)
    expect(ben.read()).toEqual(ann.read())
  }
  ann.makeEachForm(roll)
  await expectSame()
  ann.edit(() => {
    for (const block of ann.workspace.get_all_blocks()) ann.change(block, roll)
  })
  await expectSame()
  for (const button of ['+', '−'] as const) {
    ann.pressEach(button)
    await expectSame()
  }
  ann.edit(() => ann.workspace.clear())
  await expectSame()
  for (let step = 0; step < 200; step++) {
    if (roll(2)) ann.editSomething(roll)
    else ann.editFunctions(roll)
    if (roll(5) === 0) ann.workspace.undo(false)
    await pass(roll(20))
  }
  await expectSame()
  expect(clear).not.toHaveBeenCalled()
  expect(complain).not.toHaveBeenCalled()
})

test.each(Array.from({ length: Number(VITE_RUNS) }, (_, index) => index + 1 + Number(VITE_SEED)))(
  'two people who edit one screen end with the same, and nothing is missing: seed %d',
  async (seed) => {
    const roll = make_dice(seed * 7919)
    await share(seed * 104729)
    const made = new Set<string>()
    const notes = [ann, ben].map((editor) => editor.noteBlocks(made))
    for (let step = 0; step < 150; step++) {
      const editor = roll(2) ? ann : ben
      if (roll(12) === 0) editor.workspace.undo(false)
      else if (roll(2)) editor.editSomething(roll)
      else editor.editFunctions(roll)
      await pass(roll(30))
    }
    await pass(10_000)
    for (const stop of notes) stop()
    expect(ben.read()).toEqual(ann.read())
    expect(ben.readDocument()).toEqual(ben.read())
    expect(ann.coEditSession.getDoc()).toEqual(work.doc)
    expect(ben.coEditSession.getDoc()).toEqual(work.doc)
    expect(Object.keys(readShared().blocks)).toEqual(expect.arrayContaining([...made]))
  },
)
