import { insertOp, type JSONOp, moveOp, removeOp, replaceOp, type } from 'ot-json1'
import { expect, test } from 'vitest'

import { mergeChanges } from '#editor/coedit/changes.ts'

const LIST = 'globalVariableList'
const [FRUITS, AGES] = ['globalArrayList', 'globalObjectList']
const known = {
  title: '',
  [LIST]: [{ id: 'A', name: '' }],
  [FRUITS]: [{ id: 'E', defaultValue: ['苹果', '梨'] }],
  [AGES]: [{ id: 'F', defaultValue: { 小明: 8, 小红: 9 } }],
}
const callWork = (title: string) => replaceOp(['title'], true, title)
const add = (id: string) => insertOp([LIST, 0], { id, name: '' })
const callVariable = (name: string) => replaceOp([LIST, 0, 'name'], true, name)
const remove = removeOp([LIST, 0])
const setFruits = (...items: string[]) => replaceOp([FRUITS, 0, 'defaultValue'], true, items)
const setAges = (ages: Record<string, number>) => replaceOp([AGES, 0, 'defaultValue'], true, ages)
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
    'one changes the order and a friend a name',
    { sent: add('B'), later: moveOp([LIST, 0], [LIST, 1]), friend: callWork('狗') },
    {
      title: '狗',
      [LIST]: [
        { id: 'A', name: '' },
        { id: 'B', name: '' },
      ],
    },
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
  [
    'two people change and add items of one list',
    {
      sent: setFruits('苹果', '梨', ''),
      later: setFruits('青苹果', '梨', '桃'),
      friend: setFruits('苹果', '梨', '西瓜'),
    },
    { [FRUITS]: [{ id: 'E', defaultValue: ['青苹果', '梨', '桃', '西瓜'] }] },
  ],
  [
    'two people add equal items to one list',
    { later: setFruits('苹果', '梨', '桃', '桃', '杏'), friend: setFruits('苹果', '桃', '李') },
    { [FRUITS]: [{ id: 'E', defaultValue: ['苹果', '桃', '桃', '桃', '杏', '李'] }] },
  ],
  [
    'two people add the same item alone',
    { later: setFruits('苹果', '梨', '桃'), friend: setFruits('苹果', '梨', '桃') },
    { [FRUITS]: [{ id: 'E', defaultValue: ['苹果', '梨', '桃', '桃'] }] },
  ],
  [
    'two people change and add items of one dictionary',
    {
      sent: setAges({ 小明: 8, 小红: 9, 小刚: 7 }),
      later: setAges({ 小明: 8, 小刚: 7 }),
      friend: setAges({ 小明: 10, 小红: 9 }),
    },
    { [AGES]: [{ id: 'F', defaultValue: { 小明: 10, 小刚: 7 } }] },
  ],
])(
  'when %s during a break, the result is the same whether the last operation has arrived or not',
  (_, { sent: sentOp = null, later = null, friend = null }, merged) => {
    const sent = type.apply(known, sentOp)!
    const shown = type.apply(sent, later)!
    for (const service of [known, sent]) {
      const theirs = type.apply(service, friend)!
      expect(mergeChanges(shown, { known, sent, theirs })).toEqual({ ...known, ...merged })
    }
  },
)
