import { toText } from '#base/values.ts'
import { getStore } from '#player/core/store.ts'

import { showData } from '../watchedData.ts'

export const getVariableValue = (id: string): unknown => getStore().getState().variableMap.get(id)

export function setVariableValue(id: string, value: unknown): void {
  getStore().getState().variableMap.set(id, value)
  // Dictionaries, too, show among the lists here.
  showData(typeof value === 'object' ? 'list' : 'variable', id, value)
}

/** Appends to a text; leaves other values than numbers and texts as they are. */
export function increaseVariable(id: string, amount: unknown): void {
  const value = getVariableValue(id)
  if (typeof value === 'string') setVariableValue(id, value + toText(amount))
  else changeVariable(id, amount, 1)
}

export const decreaseVariable = (id: string, amount: unknown): void =>
  changeVariable(id, amount, -1)

function changeVariable(id: string, amount: unknown, direction: 1 | -1): void {
  const value = getVariableValue(id)
  const areNumbers = typeof value === 'number' && typeof amount === 'number'
  setVariableValue(id, areNumbers ? value + amount * direction : value)
}
