import { beforeEach, expect, test, vi } from 'vitest'

import { get_legal_procedure_name } from '#blocks/blocks/procedures/procedureTypes.ts'
import type { BlockJson, WorkspaceJson } from '#blocks/core/workspaceJson.ts'
import { find_caller_blocks, ProcedureManager } from '#blocks/tamber.ts'

test.each([
  ['foo', ['bar'], 'foo'],
  ['foo', ['foo'], 'foo1'],
  ['foo1', ['foo1', 'foo2'], 'foo3'],
  ['a007', ['a007'], 'a8'],
  ['p1234567890123459', ['p1234567890123459'], 'p1234567890123460'],
  ['p1234567890123456', ['p1234567890123456'], 'p1234567890123457'],
  ['p1234567890123459999', ['p1234567890123459999'], 'p1234567890123460000'],
])('%s where %j are taken becomes %s', (name, taken, legal) => {
  expect(get_legal_procedure_name(name, taken)).toBe(legal)
})

let manager: ProcedureManager
beforeEach(() => {
  manager = new ProcedureManager()
})
const state = () =>
  Array.from(manager.get_procedures(), ([name, { def_id, disabled, valid }]) =>
    [name, def_id, disabled ? 'off' : 'on', valid ? '' : 'deleted'].join(' ').trim(),
  )

test('a deleted function frees its name once nobody calls it, and comes back under a free one', () => {
  manager.add_procedure_def('foo', 'D')
  manager.add_caller('foo', 'K', 'call')
  manager.delete_procedure_def('D')
  expect(state()).toEqual(['foo D off'])
  manager.delete_caller('K')
  expect(state()).toEqual(['D D off deleted'])
  manager.add_procedure_def('foo', 'E')
  manager.add_caller('D', 'K', 'call')
  expect(state()).toEqual(['foo E on', 'foo1 D off'])
  manager.add_procedure_def('foo1', 'D')
  expect(state()).toEqual(['foo E on', 'foo1 D on'])
})

test('calls of functions that are gone wait under names of their own', () => {
  for (const id of ['K', 'L']) manager.add_caller(`f${id}`, id, 'call')
  for (const id of ['K', 'L']) manager.delete_caller(id)
  expect(state()).toEqual(['K  off deleted', 'L  off deleted'])
  manager.add_caller('K', 'K', 'call')
  expect(manager.get_procedure_by_caller_id('K')!.name).toBe('fK')
})

const shadow = (name: string) =>
  `<procedures_2_parameter_shadow name="${name}" value="0"></procedures_2_parameter_shadow>`

/** A function with one parameter, a return in a loop, and a call of it or of another one. */
function saveProgram({ name = 'foo', called = 'foo', definition = 'D' } = {}): WorkspaceJson {
  const make = (type: string, id: string, fields: BlockJson['fields'], more?: Partial<BlockJson>) =>
    ({ type, id, fields, shadows: {}, mutation: '', ...more }) as BlockJson
  const mutation = `<mutation name="${called}" def_id="${definition}">${shadow('x')}</mutation>`
  const blocks = [
    make('procedures_2_callreturn', 'K', { NAME: called }, { mutation }),
    make('procedures_2_stable_parameter', 'P', { param_name: 'x', param_default_value: '=5' }),
    make('repeat', 'R', {}),
    make('procedures_2_return_value', 'V', {}, { shadows: { VALUE: '' } }),
    make('procedures_2_defnoreturn', 'D', { NAME: name }),
  ]
  return {
    blocks: Object.fromEntries(blocks.map((block) => [block.id, block])),
    connections: {
      D: {
        P: { type: 'input', input_type: 'value', input_name: 'PARAMS0' },
        R: { type: 'input', input_type: 'statement', input_name: 'STACK' },
      },
      R: { V: { type: 'next' } },
      // Two people have put each into the other.
      V: { R: { type: 'next' } },
    },
    comments: {},
  }
}
const names = ({ blocks }: WorkspaceJson) => [blocks.D!.fields.NAME, blocks.K!.fields.NAME]

test('a saved program tells its functions, whichever of function and call comes first', () => {
  const json = saveProgram()
  expect(manager.load_from_json(json, false)).toBe(json)
  expect(manager.get_procedure_by_caller_id('K')).toMatchObject({
    def_id: 'D',
    disabled: false,
    params: [{ param_name: 'x', default_value: '5' }],
    return_count: 1,
  })
  const calls = (name: string) => find_caller_blocks(json, name).map(({ id }) => id)
  expect([calls('foo'), calls('bar')]).toEqual([['K'], []])
  expect(manager.delete_from_json(json)).toEqual(['D'])
  expect(state()).toEqual(['D D off deleted'])
})

test('functions and calls that come into a program get free names together', () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  for (const name of ['foo', 'foo1']) manager.add_procedure_def(name, name)
  expect(names(manager.load_from_json(saveProgram(), true))).toEqual(['foo2', 'foo2'])
  expect(manager.get_procedure_by_caller_id('K')).toMatchObject({ name: 'foo2', def_id: 'D' })
  // A function that is renamed must not take others of the new name along.
  manager.clear()
  manager.add_procedure_def('foo', 'A')
  const json = saveProgram({ name: 'foo', called: 'foo1', definition: 'E' })
  json.blocks = Object.fromEntries(Object.entries(json.blocks).reverse())
  expect(names(manager.load_from_json(json, true))).toEqual(['foo1', 'foo2'])
})

test('a call that comes alone joins the function that it names, or brings its arguments along', () => {
  const load = (definition: string) => {
    const json = saveProgram({ definition })
    json.blocks = { K: json.blocks.K! }
    manager.load_from_json(json, true)
    return manager.get_procedure_by_caller_id('K')
  }
  manager.add_procedure_def('bar', 'D')
  expect(load('D')!.name).toBe('bar')
  manager.clear()
  expect(load('')).toMatchObject({ name: 'foo', disabled: true, params: [{ param_name: 'x' }] })
})
