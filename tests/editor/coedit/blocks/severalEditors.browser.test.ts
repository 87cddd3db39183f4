import type { Doc } from 'ot-json1'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'

import { copyAsJson } from '#base/deepValues.ts'
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'

import { block, savedBlocks } from '../../../../samples/source/savedBlocks.ts'
import { SharedWork } from '../../../../stand-ins/services/sharedWork.ts'
import { type Dice, makeDice, seeds } from '../../../dice.ts'
import { followThings } from '../madeThings.ts'
import type { Editor } from './editorWindow.ts'
import { openEditor } from './openEditor.ts'
import { defineFunction, parameter } from './savedFunctions.ts'

let work: SharedWork
let ann: Editor
let ben: Editor
let cem: Editor

beforeAll(async () => {
  ann = await openEditor()
  ben = await openEditor()
  cem = await openEditor()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
})
afterAll(() => void vi.useRealTimers())

async function share(seed: number, people: Editor[], json = savedBlocks()): Promise<void> {
  work = new SharedWork()
  const workspaceJson = copyAsJson(json) as unknown as Doc
  work.doc = { tamber: { A: { screenId: 'A', workspaceJson, workspaceOffset: { x: 0, y: 0 } } } }
  await join(people, makeDice(seed))
}

async function join(people: Editor[], roll: Dice): Promise<void> {
  const joining = Promise.all(people.map((editor) => editor.join(work, roll)))
  await pass(1000)
  await joining
}

/** Once the others have all that was done there. */
async function reload(editor: Editor, roll: Dice): Promise<void> {
  while (editor.coEditSession.client!.state.outstanding !== undefined) await pass(10)
  await join([editor], roll)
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
  const roll = makeDice(5)
  await share(5, [ann, ben])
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
  ann.letGo()
  await expectSame()
  expect(clear).not.toHaveBeenCalled()
  expect(complain).not.toHaveBeenCalled()
})

test.each([
  ['opened', 3],
  ['coloured', 5],
  ['resized', 6],
  ['removed', 7],
])(
  'when a comment is %s, and when that is taken back, the other sees it at once',
  async (_, action) => {
    await share(6, [ann, ben], savedBlocks(block('sleep', { SECONDS: 1 }, { id: 'WAIT' })))
    const getBlock = () => ann.workspace.get_block_by_id('WAIT')!
    ann.edit(() => {
      getBlock().set_comment_text('Look')
      getBlock().comment!.init_svg()
    })
    await pass(300)
    const before = ben.read()
    const rolls = [0, action, 3]
    ann.editComments(getBlock(), () => rolls.shift() ?? 0)
    await pass(300)
    const changed = ben.read()
    expect(changed).toEqual(ann.read())
    expect(changed).not.toEqual(before)
    ann.workspace.undo(false)
    await pass(300)
    expect(ben.read()).toEqual(ann.read())
    expect(ben.read()).not.toEqual(changed)
  },
)

test.each(seeds(4))(
  'two or three people who edit one screen with many functions end with the same, also after a reload, seed %d',
  async (seed) => {
    const roll = makeDice(seed)
    const people = [ann, ben]
    const names = ['跳', '跑', '飞', '游', '爬'].slice(roll(6))
    const functions = names.map((name, index) =>
      defineFunction(`F${index}`, parameter('高', `P${index}`), name),
    )
    await share(seed * 104729, people, savedBlocks(...functions))
    const marks = people.map((editor) => editor.noteBlocks())
    const notes = followThings()
    const joinsAt = roll(300)
    const pauseMs = [3, 30, 120, 400][roll(4)]!
    for (let step = 0; step < 150; step++) {
      if (step === joinsAt) {
        await join([cem], roll)
        people.push(cem)
        marks.push(cem.noteBlocks())
      }
      const editor = people[roll(people.length)]!
      const action = roll(60)
      const before = editor.listNotes()
      if (action === 0) await reload(editor, roll)
      else if (action === 1) editor.breakConnection()
      else if (action === 2) work.refusals = 1
      else if (action < 10) editor.workspace.undo(action < 5)
      else if (action < 34) editor.editSomething(roll)
      else editor.editFunctions(roll)
      if (action > 0) notes.note(before, editor.listNotes())
      await pass(1 + roll(pauseMs))
    }
    work.refusals = 0
    for (const editor of people) editor.letGo()
    await pass(20_000)
    for (const { stop } of marks) stop()
    for (const editor of people) {
      expect(editor.read()).toEqual(ann.read())
      expect(editor.readNames()).toEqual(ann.readNames())
      expect(editor.readDocument()).toEqual(editor.read())
      expect(editor.coEditSession.getDoc()).toEqual(work.doc)
    }
    const { blocks, comments } = readShared()
    const missing = marks
      .flatMap(({ made }) => [...made])
      .filter((id) => !blocks[id] && !marks.some(({ removed }) => removed.has(id)))
    expect(missing).toEqual([])
    // Notes go with their blocks.
    const missingNotes = notes.listMissing((id) => id in comments)
    expect(missingNotes.filter(([, [block]]) => !block || block in blocks)).toEqual([])
    const shown = ann.read()
    for (const editor of people) {
      await join([editor], roll)
      expect(editor.read()).toEqual(shown)
    }
  },
)
