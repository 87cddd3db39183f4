import { toNumber } from '#base/values.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { positionGetter, positionSetter } from '#player/runtime/attributeOperations.ts'
import { updateWidgetAttributes, updateWidgetVisible } from '#player/runtime/widgetAccess.ts'

import {
  changeOption,
  clearFeedback,
  clearSelection,
  checkOptionPosition,
  getHeadline,
  getOptionCount,
  getOptions,
  isBeyondLimit,
  optionContentGetter,
  optionContentSetter,
  optionRemover,
  pushOption,
  setHeadline,
  setOptionCount,
  setOptionFeedback,
  storeOptions,
  warn,
} from '../shared/options/optionGroups.ts'
import type { RadioAttributes } from './radioModel.ts'

export const argsOnRadioWidgetSelected = registersFor('SELECTED')
export const emitRadioWidgetSelected = emits<[position: number, content: string]>('SELECTED', 2)

/** From 1; 0 when nothing is selected. */
export const getRadioWidgetSelectedOptionIndex = (id: string): number =>
  getOptions(id).findIndex(({ isSelected }) => isSelected) + 1

export function getRadioWidgetSelectedOptionContent(id: string): string {
  const selected = getOptions(id).find(({ isSelected }) => isSelected)
  if (!selected) warn(id, 'emptyContent')
  return selected?.content ?? ''
}

export const getRadioWidgetOptionContentByIndex = optionContentGetter({
  notNumber: 'error',
  name: 'index',
})
export const getRadioWidgetHeadline = getHeadline
export const getRadioWidgetOptionCount = getOptionCount
export const getRadioWidgetPositionX = positionGetter('x')
export const getRadioWidgetPositionY = positionGetter('y')

export const setRadioWidgetPositionX = positionSetter('x')
export const setRadioWidgetPositionY = positionSetter('y')
export const setRadioWidgetHeadline = setHeadline

export function setRadioWidgetOptionCount(id: string, count: unknown): void {
  const refusal = isBeyondLimit(toNumber(count))
    ? 'setExceedingTheMaximumLimitOfRadio'
    : 'indexOutOfRange'
  setOptionCount(id, count, refusal)
}

export const setRadioWidgetOptionContent = optionContentSetter({ notNumber: 'warning' })

export function setRadioWidgetOptionSelectedOrDisabled(
  id: string,
  position: unknown,
  mode: unknown,
): void {
  const index = checkOptionPosition(id, position, { notNumber: 'error' })
  if (index === undefined) return
  if (mode === 'disabled') changeOption(id, index, { state: 'disabled' })
  if (mode !== 'selected' || getRadioWidgetSelectedOptionIndex(id) === index + 1) return
  const options = getOptions(id).map((option, other) => ({
    ...option,
    isSelected: other === index,
  }))
  storeOptions(id, options)
  emitRadioWidgetSelected(id, index + 1, options[index]!.content)
}

export const clearRadioWidgetSelected = clearSelection
export const setRadioWidgetOptionFeedback = setOptionFeedback
export const clearRadioWidgetFeedback = clearFeedback
export const deleteRadioWidgetOption = optionRemover({})
export const pushOptionToRadioWidget = pushOption
export const setRadioWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)

export function setRadioWidgetDisabled(id: string, disabled: unknown): void {
  if (disabled) warn(id, 'widgetDisabled')
  updateWidgetAttributes<RadioAttributes>(id, { disabled })
}
