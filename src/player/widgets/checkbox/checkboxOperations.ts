import { emits, registersFor } from '#player/core/eventPairs.ts'
import {
  attributeSetter,
  positionGetter,
  positionSetter,
} from '#player/runtime/attributeOperations.ts'
import { updateWidgetVisible } from '#player/runtime/widgetAccess.ts'

import {
  changeOption,
  clearFeedback,
  clearSelection,
  checkOptionPosition,
  getHeadline,
  getOptionCount,
  getOptions,
  hasOptions,
  optionContentGetter,
  optionContentSetter,
  optionRemover,
  pushOption,
  setHeadline,
  setOptionCount,
  setOptionFeedback,
  warn,
} from '../shared/options/optionGroups.ts'
import type { OptionGroupAttributes } from '../shared/options/optionModel.ts'

type Selection = [positions: number[], contents: string[]]

export const argsOnCheckboxWidgetSelected = registersFor('SELECTED')
export const emitCheckboxWidgetSelected = emits<Selection>('SELECTED', 2)
export const argsOnCheckboxWidgetUnselected = registersFor('UNSELECTED')
export const emitCheckboxWidgetUnselected = emits<Selection>('UNSELECTED', 2)
export const argsOnCheckboxWidgetChange = registersFor('CHANGE')
export const emitCheckboxWidgetChange = emits<[position: number, isSelected: boolean]>('CHANGE', 2)

/** All of them, from 1. */
export const getCheckboxWidgetSelectedOptionIndex = (id: string): number[] =>
  getOptions(id).flatMap(({ isSelected }, index) => (isSelected ? index + 1 : []))

export function getCheckboxWidgetSelectedOptionContent(id: string): string[] {
  const contents = selectedContents(id)
  if (contents.includes('')) warn(id, 'emptyContent')
  return contents
}

export const getCheckboxWidgetOptionContentByIndex = optionContentGetter({ notNumber: 'warning' })
export const getCheckboxWidgetHeadline = getHeadline
export const getCheckboxWidgetOptionCount = getOptionCount
export const getCheckboxWidgetPositionX = positionGetter('x')
export const getCheckboxWidgetPositionY = positionGetter('y')

export const setCheckboxWidgetPositionX = positionSetter('x')
export const setCheckboxWidgetPositionY = positionSetter('y')
export const setCheckboxWidgetHeadline = setHeadline

export function setCheckboxWidgetOptionCount(id: string, count: unknown): void {
  if (hasOptions(id)) setOptionCount(id, count, 'setExceedingTheMaximumLimitOfRadio')
}

export const setCheckboxWidgetOptionContent = optionContentSetter({ notNumber: 'error' })

export function setCheckboxWidgetOptionSelected(id: string, position: unknown): void {
  if (select(id, position, true)) emitCheckboxWidgetSelected(id, ...selectionOf(id))
}

export function setCheckboxWidgetOptionUnselected(id: string, position: unknown): void {
  if (select(id, position, false)) emitCheckboxWidgetUnselected(id, ...selectionOf(id))
}

export function setCheckboxWidgetOptionDisabled(id: string, position: unknown): void {
  const index = checkOptionPosition(id, position)
  if (index === undefined) return
  warn(id, 'widgetDisabled')
  changeOption(id, index, { state: 'disabled' })
}

export const clearCheckboxWidgetSelected = clearSelection
export const setCheckboxWidgetOptionFeedback = setOptionFeedback
export const clearCheckboxWidgetFeedback = clearFeedback
export const deleteCheckboxWidgetOption = optionRemover({ notNumber: 'error', noOption: 'error' })
export const pushOptionToCheckboxWidget = pushOption
export const setCheckboxWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
export const setCheckboxWidgetDisabled = attributeSetter<OptionGroupAttributes>('disabled')

/** Tells whether anything changed, after the first of the two events. */
function select(id: string, position: unknown, isSelected: boolean): boolean {
  const index = checkOptionPosition(id, position, { notNumber: 'error' })
  if (index === undefined || Boolean(getOptions(id)[index]!.isSelected) === isSelected) return false
  changeOption(id, index, { isSelected })
  emitCheckboxWidgetChange(id, index + 1, isSelected)
  return true
}

const selectedContents = (id: string) =>
  getOptions(id).flatMap(({ isSelected, content }) => (isSelected ? content : []))

const selectionOf = (id: string): Selection => [
  getCheckboxWidgetSelectedOptionIndex(id),
  selectedContents(id),
]
