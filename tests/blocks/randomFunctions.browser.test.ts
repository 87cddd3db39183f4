import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { inGroup, withoutEvents } from '#blocks/core/events/withoutEvents.ts'
import { PROCEDURE_BLOCK_TYPES, ProcedureManager, Tamber } from '#blocks/tamber.ts'

import { makeDice, seeds } from '../dice.ts'
import { functions } from './examples/functions.ts'
import { args_of, edit_functions, is_call } from './functionEdits.ts'
import { openWorkspace } from './openWorkspace.ts'
import { read_picture, read_program } from './readProgram.ts'

const { json, xml } = Tamber
const { CALL_RETURN } = PROCEDURE_BLOCK_TYPES

function openFunctions() {
  functions.clear()
  const { workspace } = openWorkspace({
    toolbox: [{ name: 'functions', blocks: 'PROCEDURE' }],
    sounds: false,
  })
  workspace.register_toolbox_category_callback('PROCEDURE', () => [
    ...functions.get_all_procedures_xml(),
    xml.text_to_dom('<block type="repeat"></block>')!,
  ])
  functions.register_default_procedure_events(workspace)
  return workspace
}
type Workspace = ReturnType<typeof openFunctions>

const answer = (name: string, ask: () => void) => {
  vi.spyOn(window, 'prompt').mockReturnValue(name)
  ask()
}

/** Each call shows its function as it is, and can run exactly when the function can serve it. */
function check(workspace: Workspace): void {
  const blocks = [...workspace.blockDB_.values()]
  for (const call of blocks.filter(is_call)) {
    const record = functions.get_procedure_by_caller_id(call.id)
    const shown = {
      name: call.get_field_value('NAME'),
      args: args_of(call).length,
      disabled: call.disabled,
    }
    const gives_nothing = call.type === CALL_RETURN && record?.return_count === 0
    expect(shown, `call ${call.id}`).toEqual({
      name: record?.name,
      args: record?.params.length,
      disabled: record?.disabled || gives_nothing,
    })
  }
  // Whoever opens the saved program finds the same functions.
  const opened = new ProcedureManager()
  opened.load_from_json(json.workspace_to_json(workspace), false)
  const read = (manager: ProcedureManager) =>
    [...manager.get_procedures().values()]
      .filter(({ disabled }) => !disabled)
      .map(({ def_id, name, params, return_count }) => ({ def_id, name, params, return_count }))
      .sort((a, b) => (a.name < b.name ? -1 : 1))
  expect(read(functions)).toEqual(read(opened))
}

/** Where a function is gone, reopening forgets its id. */
const read = (workspace: Workspace): unknown =>
  JSON.parse(JSON.stringify(read_program(workspace)).replace(/ def_id=\\"\w*\\"/g, ''))

/** As when one opens another screen, and comes back; reopening also forgets what can be undone. */
function load_again(workspace: Workspace, is_reopened: boolean): void {
  const saved = JSON.stringify(json.workspace_to_json(workspace))
  withoutEvents(() => {
    workspace.clear()
    if (is_reopened) {
      functions.clear()
      functions.load_from_json(JSON.parse(saved), false)
      workspace.clear_undo()
    }
    json.json_to_workspace(JSON.parse(saved), workspace)
  })
}

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout'] }))
afterEach(() => void vi.useRealTimers())

test.each(seeds(8))('functions, calls and parameters stay in step: seed %d', async (seed) => {
  const workspace = openFunctions()
  const roll = makeDice(seed)
  // Blocks that come loose are pushed away a little later.
  const settle = () => vi.advanceTimersByTimeAsync(300)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // What fails in a listener is only reported.
  const report = vi.spyOn(console, 'error').mockImplementation(() => {})
  let states = [read(workspace)]
  let now = 0
  const log: string[] = []
  const expect_state = () => {
    check(workspace)
    expect(read(workspace)).toEqual(states[now])
  }
  const travel = async (step: 1 | -1) => {
    log.push(`${step > 0 ? 'redo' : 'undo'} to ${now + step}`)
    workspace.undo(step > 0)
    await settle()
    now += step
    expect_state()
  }
  try {
    for (let step = 0; step < 80; step++) {
      const way = roll(16)
      if (way === 0 || way === 1) {
        const is_reopened = way === 0
        log.push(is_reopened ? 'reopen' : 'switch')
        load_again(workspace, is_reopened)
        expect_state()
        if (is_reopened) [states, now] = [[states[now]], 0]
      } else if (way < 4 && now > 0) {
        await travel(-1)
      } else if (way < 6 && now < states.length - 1) {
        await travel(1)
      } else {
        const recorded = workspace.undo_stack_.length
        inGroup(true, () => log.push(edit_functions(workspace, roll, answer)))
        await settle()
        if (workspace.undo_stack_.length > recorded) {
          states = [...states.slice(0, ++now), read(workspace)]
        }
        check(workspace)
      }
      expect(report.mock.calls).toEqual([])
    }
    while (now > 0) await travel(-1)
    while (now < states.length - 1) await travel(1)
    for (const block of workspace.get_all_blocks()) block.set_collapsed(false)
    const picture = read_picture(workspace)
    load_again(workspace, true)
    expect(read_picture(workspace)).toEqual(picture)
    expect(report.mock.calls).toEqual([])
  } catch (error) {
    console.log(log.join('\n'))
    throw error
  }
})
