// Lists are shared: all who hold one see its changes. Positions count from 0 here, and from 1 in what
// the author reads. The id that comes last is that of the list's variable, for whoever watches it.
import { findItem, isTruthy, toNumber } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { showData } from '../watchedData.ts'

export function pushArrayItem(list: unknown, value: unknown, listId: string): void {
  if (!checkList(list)) return
  list.push(value)
  showData('list', listId, list)
}

/** Beyond the end it appends. */
export function insertArrayItemByIndex(
  list: unknown,
  value: unknown,
  index: unknown,
  listId: string,
): void {
  if (!checkListAndIndex(list, index)) return
  const position = toNumber(index)
  if (position < 0) return tellOutOfRange('warning', position)
  list.splice(position, 0, value)
  showData('list', listId, list)
}

export function removeArrayItemByIndex(list: unknown, index: unknown, listId: string): void {
  if (!checkListAndIndex(list, index)) return
  const position = toNumber(index)
  if (isInside(list, position)) list.splice(position, 1)
  else tellOutOfRange('warning', position)
  showData('list', listId, list)
}

export function removeLastArrayItem(list: unknown, listId: string): void {
  if (!checkList(list)) return
  list.pop()
  showData('list', listId, list)
}

export function removeAllArrayItem(list: unknown, listId: string): void {
  if (!checkList(list)) return
  list.length = 0
  showData('list', listId, list)
}

export function setArrayItemByIndex(
  list: unknown,
  value: unknown,
  index: unknown,
  listId: string,
): void {
  if (!checkListAndIndex(list, index)) return
  const position = toNumber(index)
  if (!isInside(list, position)) return tellOutOfRange('error', position)
  if (Number.isInteger(position)) list[position] = value
  showData('list', listId, list)
}

export function setArrayLastItem(list: unknown, value: unknown, listId: string): void {
  if (!checkList(list)) return
  if (list.length) list[list.length - 1] = value
  showData('list', listId, list)
}

export function copyArray(from: unknown, to: unknown, toListId: string): void {
  const problems = new Set([from, to].filter((list) => !Array.isArray(list)).map(problemOf))
  for (const messageId of ['errorArrayType', 'notArray'] as const) {
    if (problems.has(messageId)) WidgetValidator.log({ type: 'error', messageId })
  }
  if (!Array.isArray(from) || !Array.isArray(to)) return
  // Item by item: a list may be copied onto itself, and a long one is too much for one call.
  to.length = from.length
  for (let index = 0; index < from.length; index++) to[index] = from[index]
  showData('list', toListId, to)
}

export function getArrayItemByIndex(list: unknown, index: unknown): unknown {
  return checkListAndIndex(list, index) ? list[toNumber(index)] : undefined
}

export const getArrayLastItem = (list: unknown): unknown =>
  checkList(list) ? list[list.length - 1] : undefined

export const getArrayLength = (list: unknown): number | undefined =>
  checkList(list) ? list.length : undefined

/** Programs pass 1 as the offset and so get 0 for what isn't there. */
export const getArrayItemIndex = (list: unknown, value: unknown, offset = 0): number | undefined =>
  checkList(list) ? findItem(list, value) + offset : undefined

export const checkItemInArray = (list: unknown, value: unknown): boolean | undefined =>
  checkList(list) ? findItem(list, value) >= 0 : undefined

/** Waits for each call; sees what is appended meanwhile. */
export async function listForeach(
  list: unknown,
  body: (item: unknown) => Promise<unknown>,
): Promise<void> {
  if (!checkList(list)) return
  for (let index = 0; index < list.length; index++) await body(list[index])
}

const checkList = (list: unknown): list is unknown[] =>
  WidgetValidator.condition(Array.isArray(list), { type: 'error', messageId: problemOf(list) })

const problemOf = (noList: unknown) => (isTruthy(noList) ? 'errorArrayType' : 'notArray')

/** Tells both problems when there are two, that of the index first. */
function checkListAndIndex(list: unknown, index: unknown): list is unknown[] {
  const isNumber = WidgetValidator.condition(!Number.isNaN(toNumber(index)), {
    type: 'error',
    messageId: 'argNotNumber',
    values: { name: '项数' },
  })
  return checkList(list) && isNumber
}

const isInside = (list: unknown[], position: number) => position >= 0 && position <= list.length - 1

const tellOutOfRange = (type: 'warning' | 'error', position: number) =>
  WidgetValidator.log({ type, messageId: 'variableOutRange', values: { index: position + 1 } })
