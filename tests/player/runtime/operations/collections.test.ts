import { beforeEach, expect, test, vi } from 'vitest'

import * as hostMessages from '#player/core/hostMessages.ts'
import type { RuntimeLogRecord } from '#player/core/runtimeLog.ts'

import { openWork, runProgram, watchLog } from '../../openWork.ts'

let log: RuntimeLogRecord[]
let shown: unknown[][]

beforeEach(() => {
  openWork([], { variableMap: { V: 1, L: ['a', 'b', 'c'], O: { x: 1 } } })
  log = watchLog()
  shown = []
  vi.spyOn(hostMessages, 'postDataWatch').mockImplementation((_, ...notice) => {
    shown.push(structuredClone(notice))
  })
})

const logged = () =>
  log.map(({ type, message, values }) =>
    [type, message.slice('%{TOVI_player/'.length, -1), ...Object.values(values ?? {})].join(' '),
  )

const L = "Tovi.getVariableValue('L')"
const O = "Tovi.getVariableValue('O')"

test.each([
  ["setVariableValue('N', 5)", 'N', 5, 'variable'],
  ["setVariableValue('V', { a: 1 })", 'V', { a: 1 }, 'list'],
  ["setVariableValue('V', null)", 'V', null, 'list'],
  ["increaseVariable('V', 0.1)", 'V', 1.1, 'variable'],
  ["decreaseVariable('V', 3)", 'V', -2, 'variable'],
  ["decreaseVariable('V', '3')", 'V', 1, 'variable'],
  ["increaseVariable('L', 1)", 'L', ['a', 'b', 'c'], 'list'],
])('%s leaves %s at %j', (call, id, value, tab) => {
  runProgram(`Tovi.${call}`)
  expect(runProgram(`return Tovi.getVariableValue('${id}')`)).toEqual(value)
  expect(shown).toEqual([[tab, id, value]])
})

test('a text grows by what it is increased with', () => {
  const result = "Tovi.increaseVariable('T', 1); return Tovi.getVariableValue('T')"
  expect(runProgram(`Tovi.setVariableValue('T', 'a'); ${result}`)).toBe('a1')
})

const SILENT = 'silent'
const AS_IT_WAS = ['a', 'b', 'c']

test.each([
  [`pushArrayItem(${L}, 1, 'L')`, ['a', 'b', 'c', 1]],
  [`insertArrayItemByIndex(${L}, 1, 0, 'L')`, [1, 'a', 'b', 'c']],
  [`insertArrayItemByIndex(${L}, 1, 10, 'L')`, ['a', 'b', 'c', 1]],
  [`insertArrayItemByIndex(${L}, 1, -1, 'L')`, AS_IT_WAS, 'warning variableOutRange 0', SILENT],
  [`removeArrayItemByIndex(${L}, 1, 'L')`, ['a', 'c']],
  [`removeArrayItemByIndex(${L}, 3, 'L')`, AS_IT_WAS, 'warning variableOutRange 4'],
  [`setArrayItemByIndex(${L}, 1, 2, 'L')`, ['a', 'b', 1]],
  [`setArrayItemByIndex(${L}, 1, 3, 'L')`, AS_IT_WAS, 'error variableOutRange 4', SILENT],
  [`setArrayLastItem(${L}, 1, 'L')`, ['a', 'b', 1]],
  [`removeLastArrayItem(${L}, 'L')`, ['a', 'b']],
  [`removeAllArrayItem(${L}, 'L')`, []],
  [`copyArray(${L}, ${L}, 'L')`, AS_IT_WAS],
  [`copyArray([1], ${L}, 'L')`, [1]],
])('after %s the list is %j', (call, result, message?: string, isSilent?: string) => {
  const list = runProgram(`const list = ${L}; Tovi.${call}; return list`)
  expect(list).toEqual(result)
  expect(logged()).toEqual(message ? [message] : [])
  expect(shown).toEqual(isSilent ? [] : [['list', 'L', list]])
})

test.each([
  ["pushArrayItem(7, 1, 'L')", 'error errorArrayType'],
  ["pushArrayItem(undefined, 1, 'L')", 'error notArray'],
  ['getArrayItemByIndex(0, "x")', 'error argNotNumber 项数', 'error notArray'],
  ["copyArray('', 'a', 'L')", 'error errorArrayType', 'error notArray'],
  ["setObjectItem('O', undefined, 'a', 1)", 'error objectNotExist'],
  ["setObjectItem('O', [], 'a', 1)", 'error objectTypeError'],
  ["setObjectItem('O', {}, true, 1)", 'error objectKeyTypeError'],
  ["deleteObjectItem('O', {}, 'toString')", 'error objectKeyNotExist'],
  ["getObjectItem({}, 'constructor')", 'error objectKeyNotExist'],
  ["getObjectItem([], 'a')"],
])('%s does nothing but tell the author', (call, ...messages) => {
  expect(runProgram(`return Tovi.${call}`)).toBeUndefined()
  expect(logged()).toEqual(messages)
  expect(shown).toEqual([])
})

test.each([
  [`getArrayItemByIndex(${L}, 5)`, undefined],
  [`getArrayItemByIndex(${L}, 2)`, 'c'],
  [`getArrayLastItem(${L})`, 'c'],
  [`getArrayLength(${L})`, 3],
  [`getArrayItemIndex(${L}, 'b', 1)`, 2],
  ["getArrayItemIndex([1], '1', 1)", 0],
  [String.raw`getArrayItemIndex(['a', '\u095C'], '\u0921\u093C', 1)`, 2],
  ['checkItemInArray([NaN], NaN)', false],
  [`getObjectItem(${O}, 'x')`, 1],
  [`checkKeyInObject(${O}, 'toString')`, false],
  ['checkKeyInObject({ 5: 1 }, 5)', true],
])('%s gives %j and logs nothing', (call, result) => {
  expect(runProgram(`return Tovi.${call}`)).toBe(result)
  expect(logged()).toEqual([])
})

test('a long list can be copied', () => {
  const copied = runProgram(`
    const [from, to] = [new Array(200_000).fill(1), []]
    Tovi.copyArray(from, to, '')
    return to`)
  expect(copied).toHaveLength(200_000)
})

test('walking a list waits for each call and reaches what is appended meanwhile', async () => {
  const seen = await runProgram(`
    const [list, seen] = [[1, 2], []]
    return Tovi.listForeach(list, async (item) => {
      if (item === 1) list.push(3)
      await null
      seen.push(item)
    }).then(() => seen)`)
  expect(seen).toEqual([1, 2, 3])
})

test('a dictionary takes any key, and is changed for all who hold it', () => {
  const dictionary = runProgram(`
    const dictionary = ${O}
    Tovi.setObjectItem('O', ${O}, 5, 'five')
    Tovi.setObjectItem('O', ${O}, '__proto__', { polluted: true })
    Tovi.deleteObjectItem('O', ${O}, 'x')
    return dictionary`) as object
  expect(Object.entries(dictionary)).toEqual([
    ['5', 'five'],
    ['__proto__', { polluted: true }],
  ])
  expect(Object.getPrototypeOf(dictionary)).toBe(Object.prototype)
  runProgram(`Tovi.clearObject('O', ${O})`)
  expect(dictionary).toEqual({})
  expect(shown.at(-1)).toEqual(['object', 'O', {}])
  expect(runProgram(`return Tovi.getObjectLength(${O})`)).toBe(0)
})

test('of a key that is given twice the last value counts', () => {
  const pairs = "[[1, 'a'], [true, 'b'], ['1', 'c']]"
  expect(runProgram(`return Tovi.createTempObject(${pairs})`)).toEqual({ 1: 'c' })
  expect(logged()).toEqual(['error objectKeyTypeError', 'warning objectRepeatKey'])
})
