/*
 * Opens a screen of forty stacks that reaches far beyond the view and checks that drawing it bit
 * by bit ends in the same state as building it at once. Showing the screen draws some of the
 * stacks first and the rest follows later, or immediately as soon as something asks for all
 * blocks. The tests compare the saved record, the drawing order and the scroll position, and also
 * try a block whose creation fails.
 */
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'

import { Tamber } from '#blocks/tamber.ts'
import { isCurrentScreenShown, showScreen } from '#editor/blocklang/workspaces/shownScreen.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'

import { block, type SavedBlock, savedBlocks, text } from '../../../samples/source/savedBlocks.ts'

document.body.style.height = '600px'
const workspace = startBlockEditor(document.body)

const note = {
  text: '',
  pinned: false,
  size: null,
  location: [0, 0] as [number, number],
  auto_layout: true,
  color_theme: null,
}

/** Stacks in no order, over a place far larger than the view, and one thing more below it. */
function openLargeScreen({
  x = 0,
  y = 0,
  below,
}: { x?: number; y?: number; below?: SavedBlock } = {}) {
  const stacks = Array.from({ length: 40 }, (_, index) => {
    // 17 and 40 share no divisor, so the forty stacks get forty different rows in a mixed order.
    // Index 1 lands at [340, 1570] and index 20 at [640, 1840]; the lowest row is at 3550.
    const location: [number, number] = [40 + 300 * (index % 3), 40 + 90 * ((index * 17) % 40)]
    const print = block(
      'console_log',
      { VALUE: text(`${index}`) },
      { id: `PRINT${index}`, location },
    )
    return [print, block('sleep', { SECONDS: 1 })]
  })
  const workspaceJson = savedBlocks(...stacks, ...(below ? [below] : []))
  // Two notes hang on blocks and one stands free. An attached note is linked both ways, by its
  // parent_id and by the comment entry of the block.
  for (const parent_id of ['PRINT1', 'PRINT20', null]) {
    const id = `ABOUT${parent_id}`
    workspaceJson.comments[id] = { ...note, id, parent_id }
    if (parent_id) workspaceJson.blocks[parent_id]!.comment = id
  }
  workspaceManager.replaceWorkspaces({
    A: { screenId: 'A', workspaceJson, workspaceOffset: { x, y } },
  })
}
const getDrawing = () => [...workspace.get_canvas()!.children]
/** Counts on the page: to look for blocks in the workspace would build all of them. */
const countStacks = () => getDrawing().filter((part) => part.querySelector('.tamberPath')).length
/**
 * Asking for the record makes the workspace build what is still undrawn, so this is a check and an
 * action at once.
 */
const save = () => JSON.stringify(workspaceManager.getWorkspacesRecord())
/** From the lowest to the topmost. */
function listDrawing(): (string | undefined)[] {
  // Each drawn part is matched to its block or note by its SVG group. A part that belongs to
  // neither shows up as undefined.
  const elements = [...workspace.blockDB_.values(), ...workspace.workspace_comment_db.values()]
  return getDrawing().map((part) => elements.find(({ svg_group }) => svg_group === part)?.id)
}

test.each([
  ['at its beginning', {}],
  ['in the middle', { y: -1800 }],
  ['at its lower end', { x: -300, y: -3500 }],
])('a large screen opened %s is soon the same as one that was built at once', async (_, place) => {
  openLargeScreen(place)
  workspaceManager.selectWorkspaceByScreenId('A')
  // The screen built at once sets the standard that the gradual one has to meet.
  const whole = [save(), listDrawing()]
  const scrolled = [...workspace.scroll_xy]

  openLargeScreen(place)
  showScreen('A')
  expect(workspace.scroll_xy).toEqual(scrolled)
  await expect.poll(countStacks).toBe(40)
  // Checked again, because adding the remaining stacks must not move the view.
  expect(workspace.scroll_xy).toEqual(scrolled)
  expect([save(), listDrawing()]).toEqual(whole)
})

test.each<[string, () => unknown]>([
  ['a block is looked for', () => workspaceManager.getBlockById('PRINT39')],
  ['the page lists the blocks', () => workspace.get_all_blocks()],
  ['the screen is saved', save],
  ['a key is pressed', () => userEvent.keyboard('a')],
])('all blocks are there when %s', async (_, act) => {
  openLargeScreen()
  showScreen('A')
  expect(isCurrentScreenShown()).toBe(true)
  // Without this the test could pass on a screen that had been drawn in full from the start.
  expect(countStacks()).toBeLessThan(40)
  await act()
  // Not polled: the action itself has to bring all the blocks, not the time that passes.
  expect(countStacks()).toBe(40)
})

// In the first row the drawing is given up and the canvas ends without stacks; in the second the
// save runs into the broken block before that.
test.each<[string, () => unknown]>([
  ['a moment later', () => expect.poll(countStacks).toBe(0)],
  ['by saving at once', save],
])(
  'a block outside the view that can not be shown costs none of the others, found %s',
  async (_, find) => {
    // Throwing in init makes the block fail at the moment it is built, while its saved record is
    // perfectly readable.
    Tamber.define_block_with_object('breaks', {
      init() {
        throw new Error('no such block')
      },
    })
    vi.spyOn(console, 'error').mockReturnValue()
    openLargeScreen({ below: block('breaks', {}, { location: [40, 5000] }) })
    showScreen('A')
    await find()
    expect(document.querySelector('[role=alert]')?.textContent).toContain('显示不出来')
    // Forty stacks of four blocks, as print and sleep each bring a value block, and the broken one
    // make 161. The record must keep them all, or the next save would lose the user's work.
    expect(
      Object.keys(workspaceManager.getWorkspacesRecord().A!.workspaceJson.blocks),
    ).toHaveLength(161)
  },
)
