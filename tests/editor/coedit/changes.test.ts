import { insertOp, type JSONOp, removeOp, replaceOp, type } from 'ot-json1'
import { expect, test } from 'vitest'

import { mergeChanges } from '#editor/coedit/changes.ts'

const LIST = 'globalVariableList'
const known = { title: '', [LIST]: [{ id: 'A', name: '' }] }
const callWork = (title: string) => replaceOp(['title'], true, title)
const add = (id: string) => insertOp([LIST, 0], { id, name: '' })
const callVariable = (name: string) => replaceOp([LIST, 0, 'name'], true, name)
const remove = removeOp([LIST, 0])
/** In any order. */
const hasEachOnce = (list: { id: string }[]) =>
  String(list.map(({ id }) => id).sort()) === 'A,B,C,D'

test.each<[string, { sent?: JSONOp; later?: JSONOp; friend?: JSONOp }, object]>([
  ['one types on', { sent: callWork('猫'), later: callWork('猫咪') }, { title: '猫咪' }],
  ['a friend types last', { sent: callWork('猫'), friend: callWork('狗') }, { title: '狗' }],
  [
    'all add something',
    { sent: add('B'), later: add('C'), friend: add('D') },
    { [LIST]: expect.toSatisfy(hasEachOnce) },
  ],
  [
    'a friend removes what one renames',
    { sent: callVariable('分'), later: callVariable('分数'), friend: remove },
    { [LIST]: [] },
  ],
  [
    'one removes what a friend renames',
    { later: remove, friend: callVariable('分') },
    { [LIST]: [] },
  ],
])(
  'when %s during a break, it is the same whether what was sent last has arrived or not',
  (_, { sent: sentOp = null, later = null, friend = null }, merged) => {
    const sent = type.apply(known, sentOp)!
    const shown = type.apply(sent, later)!
    for (const service of [known, sent]) {
      const theirs = type.apply(service, friend)!
      expect(mergeChanges(shown, { known, sent, theirs })).toEqual({ ...known, ...merged })
    }
  },
)
