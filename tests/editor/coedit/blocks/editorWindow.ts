// An editor of its own in a frame: the library has one workspace a page.
import { flatten_options, read_option } from '#blocks/blocks/fields/dropdownOptions.ts'
import { MutationAddButton, MutationRemoveButton } from '#blocks/blocks/fields/fieldButtons.ts'
import { inGroup } from '#blocks/core/events/withoutEvents.ts'
import {
  type BaseEvent,
  type BlockSvg,
  type CreateEvent,
  type DeleteEvent,
  FieldDropdown,
  PROCEDURE_BLOCK_TYPES,
  Tamber,
} from '#blocks/tamber.ts'
import { getBlockTemplate } from '#editor/blocklang/blockConfigs.ts'
import { getBlockXMLRecord } from '#editor/blocklang/blockLanguage.ts'
import { getCurrentScreenId } from '#editor/blocklang/workspaces/shownScreen.ts'
import type { WorkspacesRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import {
  clientOp,
  serverOp,
  tamberOTAdapter,
  watchFunctions,
} from '#editor/coedit/blocks/binding.ts'
import { mendBlocks, visibleBlocks } from '#editor/coedit/blocks/screenBlocks.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import { startBlockEditor } from '#editor/startBlockEditor.ts'
import { editorStore, editorTasks } from '#editor/store/editorStore.ts'
import { createHandlerTask } from '#editor/store/handlerTask.ts'
import { getAllComponents } from '#work/componentRegistry.ts'

import type { SharedWork } from '../../../../stand-ins/services/sharedWork.ts'
import { connect_somewhere, edit_comments, in_step, type_into } from '../../../blocks/edits.ts'
import { edit_functions } from '../../../blocks/functionEdits.ts'
import { type Dice, makeDice } from '../../../dice.ts'
import { MemoryConnection } from '../memoryConnection.ts'

const { PARAM_ON_BLOCK } = PROCEDURE_BLOCK_TYPES
/** Blocks whose function decides whether they work. */
const DEPENDENT = /^procedures_2_(call|parameter)/

document.body.style.height = '600px'
const workspace = startBlockEditor(document.body)
watchFunctions()
const load = createHandlerTask({
  IMPORT_PROJECT_FROM_TO_DOC({ payload }: { payload: { json: { tamber: WorkspacesRecord } } }) {
    workspaceManager.replaceWorkspaces(payload.json.tamber)
    workspaceManager.selectWorkspaceByScreenId('A')
  },
})
editorTasks.set('IMPORT_PROJECT_FROM_TO_DOC', load)

const templates = [
  // Functions come as the toolbox makes them.
  ...Object.entries(getBlockXMLRecord()).flatMap(([type, xml]) =>
    type.startsWith('procedures_') ? [] : [xml],
  ),
  ...getAllComponents().flatMap(({ type }) => getBlockTemplate(type, `${type}_1`, false)),
]
const offered = Tamber.utils
  .string_to_dom(`<xml xmlns="http://www.w3.org/1999/xhtml">${templates.join('')}</xml>`)!
  .querySelectorAll(':scope > block')
/** So few types that people get in each other's way. */
const crowded = [...offered].filter(({ attributes }) =>
  ['sleep', 'text_join', 'controls_if', 'console_log', 'math_operation', 'math_compare'].includes(
    attributes.getNamedItem('type')!.value,
  ),
)

const make = (template: Element, roll: Dice) =>
  Tamber.xml.dom_to_block(template, workspace).move_by([roll(600), roll(600)])

function change(block: BlockSvg, roll: Dice): void {
  const fields = block.inputList.flatMap(({ fieldRow }) => fieldRow)
  const dropdown = fields.find((field) => field instanceof FieldDropdown)
  const options = flatten_options(dropdown?.get_menu_options() ?? []).map(read_option)
  const { value } = options[roll(options.length || 1)] ?? {}
  if (value) dropdown!.set_value(value)
  else type_into(block, String(roll(1000)))
}

/** Who pulls at a parameter that a function lists gets another block, which reads it. */
const isFixed = (block: BlockSvg) => block.is_shadow() || block.type === PARAM_ON_BLOCK

/** While this one hangs on the pointer, the work hasn't got it yet. */
let newest: BlockSvg | undefined
/** The screens for which blocks have been pulled out of the toolbox. */
const screensOfPulled = new Map<string, string>()

/** Takes hold of a block, or of a new one from the toolbox, or goes on with it: each step is one of the hand. */
function drag(blocks: BlockSvg[], roll: Dice): void {
  const at = { clientX: 120 + roll(500), clientY: 60 + roll(400), buttons: 1 }
  const gesture = workspace.current_gesture_
  if (gesture && roll(3)) return gesture.handle_move(new MouseEvent('mousemove', at))
  if (gesture) return gesture.handle_up(new MouseEvent('mouseup', { ...at, buttons: 0 }))
  const held = blocks[roll(blocks.length)]
  const press = new MouseEvent('mousedown', at)
  if (held && roll(2)) {
    if (!held.is_movable() || isFixed(held)) return
    newest = undefined
    workspace.get_gesture(press)!.force_start_block_drag(press, held)
  } else {
    Tamber.events.set_group(true)
    newest = Tamber.xml.dom_to_block(crowded[roll(crowded.length)]!, workspace)
    screensOfPulled.set(newest.id, getCurrentScreenId())
    workspace.get_gesture(press)!.force_start_block_drag(press, newest)
  }
}

function editSomething(roll: Dice): void {
  if (workspace.is_dragging()) return drag([], roll)
  const blocks = workspace.get_all_blocks()
  const block = blocks[roll(blocks.length)]
  const action = roll(14)
  if (action === 13) drag(blocks, roll)
  else if (block && action === 5) edit_comments(workspace, block, roll)
  else if (block && action === 12) block.set_collapsed(!block.is_shadow() && !block.is_collapsed())
  else in_step(() => editBlocks(blocks, block, action, roll))
}
function editBlocks(
  blocks: BlockSvg[],
  block: BlockSvg | undefined,
  action: number,
  roll: Dice,
): void {
  if (!block || (action < 3 && blocks.length < 25)) make(crowded[roll(crowded.length)]!, roll)
  else if (action < 5) change(block, roll)
  else if (isFixed(block)) return
  else if (action < 9) connect_somewhere(block, blocks[roll(blocks.length)]!, roll)
  else if (action === 9) block.unplug()
  else if (action === 10 && !DEPENDENT.test(block.type)) block.set_disabled(!block.disabled)
  else block.dispose(roll(2) === 0)
}

function answer(name: string, ask: () => void): void {
  ask()
  const { confirmCallback, cancelCallback } = editorStore.getState().block.commonInputDialog
  if (name) confirmCallback?.(name)
  else cancelCallback?.()
}

let connection: MemoryConnection | undefined

export const editor = {
  Tamber,
  workspace,
  workspaceManager,
  coEditSession,
  console,
  /** What one gesture does. */
  edit: (work: () => void) => inGroup(true, work),
  editSomething,
  editComments: (block: BlockSvg, roll: Dice) => edit_comments(workspace, block, roll),
  editFunctions(roll: Dice) {
    workspace.cancel_current_gesture()
    edit_functions(workspace, roll, answer)
  },
  isOnItsWay: (id: string) => workspace.is_dragging() && id === newest?.id,
  screensOfPulled,
  /** Drops the block that is held, if there is one. */
  letGo: () => workspace.cancel_current_gesture(),
  makeEachForm(roll: Dice) {
    for (const template of offered) inGroup(true, () => make(template, roll))
  },
  /** The "+" or "−" of all blocks that have one. */
  pressEach(sign: '+' | '−') {
    const Button = sign === '+' ? MutationAddButton : MutationRemoveButton
    for (const { inputList } of workspace.get_all_blocks()) {
      const fields = inputList.flatMap(({ fieldRow }) => fieldRow)
      const [button] = fields.flatMap((field) => (field instanceof Button ? field : []))
      button?.press()
    }
  },
  change,
  type: type_into,
  /** Keeps the ids of the blocks that are made here, and of those that are deleted here for good. */
  noteBlocks() {
    const [made, removed] = [new Set<string>(), new Set<string>()]
    const note = (event: BaseEvent) => {
      if (event.type === 'create') {
        const { blocks } = (event as CreateEvent).get_element_json()
        for (const { id, is_shadow, type } of Object.values(blocks)) {
          if (!is_shadow && type !== PARAM_ON_BLOCK) made.add(id)
          removed.delete(id)
        }
      } else if (event.type === 'delete') {
        for (const id of (event as DeleteEvent).ids) removed.add(id)
      }
    }
    workspace.add_change_listener(note)
    return { made, removed, stop: () => workspace.remove_change_listener(note) }
  },
  /** The ids of notes, each with its block. */
  listNotes: () =>
    new Map(
      [...workspace.workspace_comment_db.values()].map((note) => [
        note.id,
        [note.get_parent_block()?.id ?? ''],
      ]),
    ),
  readDocument: () => visibleBlocks(mendBlocks(clientOp.getCurrentScreenWorkspaceData())),
  read: () => visibleBlocks(Tamber.json.workspace_to_json(workspace)),
  /** By the id of the function or call that shows it. */
  readNames: () =>
    Object.fromEntries(
      [...workspace.blockDB_].map(([id, block]) => [id, block.get_field_value('NAME')]),
    ),
  breakConnection: () => connection?.break(),
  async join(work: SharedWork, roll: Dice) {
    // The same ids for the same seed, whatever has run before.
    workspace.get_flyout()?.clear_cached_blocks()
    const rollId = makeDice(1 + roll(1_000_000))
    crypto.getRandomValues = (values) => {
      const bytes = new Uint8Array(values!.buffer)
      for (const index of bytes.keys()) bytes[index] = rollId(256)
      return values
    }
    const oTHelper = { init() {}, dispose() {}, pick() {}, drop() {}, tamber: { serverOp } }
    const connect = () => (connection = new MemoryConnection(work, roll))
    coEditSession.handIn({ oTHelper, tamberOTAdapter, connect })
    await coEditSession.init('1')
  },
}
export type Editor = typeof editor
Object.assign(globalThis, { editor })
