import { insertOp, type Path, removeOp } from 'ot-json1'
import { expect, test, vi } from 'vitest'

import { analyze_path, decompose_and_sort_op } from '#editor/coedit/blocks/blockPaths.ts'
import { composeAll } from '#editor/coedit/changes.ts'

const inProject = ['tamber', 'A', 'workspaceJson']

test.each<['pick' | 'drop', string, string | undefined]>([
  ['pick', 'connections/P/C', 'disconnect'],
  ['drop', 'connections/P/C', 'connect'],
  ['drop', 'connections/P', undefined],
  ['pick', 'blocks/B', 'delete_block'],
  ['drop', 'blocks/B/location', 'move_block'],
  ['pick', 'blocks/B/location', undefined],
  ['drop', 'blocks/B/fields/NUM', 'edit_block_field'],
  ['pick', 'blocks/B/fields/NUM', undefined],
  ['pick', 'blocks/B/shadows/A', 'remove_shadow_input'],
  ['drop', 'blocks/B/field_extra_attr/NUM/has_been_edited', 'edit_field_extra_attr'],
  ['drop', 'comments/N/pinned', 'collapse_comment'],
])('a %s at %s is %s, wherever the path begins', (phase, text, kind) => {
  const path: Path = text.split('/')
  expect(analyze_path(phase, path)?.event_type).toBe(kind)
  expect(analyze_path(phase, [...inProject, ...path])?.event_type).toBe(kind)
})

test('a path that leads to no whole thing is reported', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(analyze_path('drop', ['blocks', 'B', 'field_extra_attr', 'NUM'])).toBeUndefined()
  expect(warn).toHaveBeenCalledWith('path blocks,B,field_extra_attr,NUM cannot be normalized')
})

test('links go before their blocks, and come after them', () => {
  const paths = [
    ['blocks', 'B'],
    ['comments', 'N'],
    ['connections', 'P', 'B'],
  ]
  const read = (items: { path: Path }[]) => items.map(({ path }) => path[0])
  const removed = decompose_and_sort_op(composeAll(paths.map((path) => removeOp(path))))
  expect(read(removed.pick_ops)).toEqual(['connections', 'blocks', 'comments'])
  const added = decompose_and_sort_op(composeAll(paths.map((path) => insertOp(path, 1))))
  expect(read(added.drop_ops)).toEqual(['blocks', 'connections', 'comments'])
})
