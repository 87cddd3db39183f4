/*
 * Makes random edits in a workspace and checks that undo and redo pass through exactly the same
 * states. An edit adds, changes, connects, unplugs or deletes a block, drawn from all the blocks
 * that the editor can offer. A snapshot is kept after each edit that was recorded, so the list of
 * snapshots runs parallel to the undo history. The dice are seeded, which makes a failing run
 * repeatable.
 */
import { expect, test } from 'vitest'

import { flatten_options, read_option } from '#blocks/blocks/fields/dropdownOptions.ts'
import { inGroup } from '#blocks/core/events/withoutEvents.ts'
import { type BlockSvg, FieldDropdown, Tamber } from '#blocks/tamber.ts'
import { getBlockTemplate } from '#editor/blocklang/blockConfigs.ts'
import { getBlockXMLRecord } from '#editor/blocklang/blockLanguage.ts'
import { registerBlockLanguage } from '#editor/registerBlockLanguage.ts'
import { getAllComponents } from '#work/componentRegistry.ts'

import { type Dice, makeDice, seeds } from '../../dice.ts'

registerBlockLanguage()
const workspace = Tamber.inject(document.body)

const toolbox = [
  // Functions come as the library makes them, which tests them, too.
  ...Object.entries(getBlockXMLRecord()).flatMap(([type, xml]) =>
    type.startsWith('procedures_') ? [] : [xml],
  ),
  ...getAllComponents().flatMap(({ type, hasAnyWidget }) => [
    ...getBlockTemplate(type, `${type}_1`, false),
    ...(hasAnyWidget ? getBlockTemplate(type, '', true) : []),
  ]),
]
/**
 * Only the outermost blocks are offered; those nested in them come along with their parents.
 */
const offered = Tamber.utils
  .string_to_dom(`<xml xmlns="http://www.w3.org/1999/xhtml">${toolbox.join('')}</xml>`)!
  .querySelectorAll(':scope > block')

/** All that programs depend on. Templates and places count for nothing. */
function read() {
  const { blocks, connections } = Tamber.json.workspace_to_json(workspace)
  const records = Object.entries(blocks).map(([id, block]) => {
    const { type, fields, field_constraints, mutation, disabled, shadows } = block
    // Only the names of the inputs are compared, not the shadow templates stored under them.
    const inputs = Object.keys(shadows)
    const links = { ...connections[id] }
    return [id, { type, fields, field_constraints, mutation, disabled, inputs, links }]
  })
  return Object.fromEntries(records)
}

function edit(roll: Dice): void {
  const blocks = workspace.get_all_blocks()
  const block = blocks[roll(blocks.length)]
  const action = roll(10)
  // An empty workspace has no block to pick, so the edit adds one whatever the action is.
  // Otherwise, of ten actions, three add, three change, two connect, one unplugs and one deletes.
  if (!block || action < 3) {
    Tamber.xml.dom_to_block(offered[roll(offered.length)]!, workspace)
  } else if (action < 6) {
    change(block, roll)
  } else if (block.is_shadow()) {
    // Nobody can take hold of it.
  } else if (action < 8) {
    connect(block, blocks[roll(blocks.length)]!, roll)
  } else if (action === 8) {
    block.unplug()
  } else {
    block.dispose(true)
  }
}

function change(block: BlockSvg, roll: Dice): void {
  const fields = block.inputList.flatMap(({ fieldRow }) => fieldRow)
  const dropdowns = fields.filter((field) => field instanceof FieldDropdown)
  // Without dropdowns this is undefined, and the block's number, if it has one, is changed
  // instead.
  const dropdown = dropdowns[roll(dropdowns.length)]
  if (!dropdown) {
    block.get_field('NUM')?.set_value(String(roll(100)))
    return
  }
  // Menus may be nested, so they are flattened first to give each option a chance.
  const options = flatten_options(dropdown.get_menu_options()).map(read_option)
  const { value } = options[roll(options.length)] ?? {}
  if (value) dropdown.set_value(value)
}

function connect(child: BlockSvg, parent: BlockSvg, roll: Dice): void {
  // Value blocks join by their output, statements by the connection on top. A hat has neither and
  // stays where it is.
  const own = child.output_connection ?? child.previous_connection
  const free = parent.get_connections().filter((connection) => connection.is_superior())
  const target = free[roll(free.length)]
  // A block must not go into one of its own descendants, which would close a ring.
  if (!own || !target || parent.is_shadow() || child.get_descendants().includes(parent)) return
  target.connect(own, true)
}

test.each(seeds(8))('undo and redo bring everything back: seed %d', (seed) => {
  workspace.clear(false)
  // Clearing the blocks can leave undo steps of its own, so the history is emptied after it, not
  // before.
  workspace.clear_undo()
  const roll = makeDice(seed)
  const states = [read()]
  for (let step = 0; step < 60; step++) {
    const recorded = workspace.undo_stack_.length
    // Grouping joins all events of one edit, so that a single undo takes back the whole of it.
    inGroup(true, () => edit(roll))
    // An edit that came to nothing records nothing and gets no snapshot. This keeps states[n] the
    // state after n undo steps were recorded.
    if (workspace.undo_stack_.length > recorded) states.push(read())
  }
  const last = states.length - 1
  // Finds changes that bypassed the history: they would be in the workspace but in no snapshot.
  expect(read(), 'nothing changed unrecorded').toEqual(states[last])
  // With three snapshots this undoes to 1 and 0, and the loop after it redoes to 1 and 2.
  for (let now = last - 1; now >= 0; now--) {
    workspace.undo(false)
    expect(read(), `undo to ${now}`).toEqual(states[now])
  }
  for (let now = 1; now <= last; now++) {
    workspace.undo(true)
    expect(read(), `redo to ${now}`).toEqual(states[now])
  }
})
