import { emits, registersFor } from '#player/core/eventPairs.ts'
import {
  attributeGetter,
  attributeSetter,
  positionGetter,
  positionSetter,
  sizeGetter,
  sizeSetter,
  textAttributeSetter,
} from '#player/runtime/attributeOperations.ts'
import {
  getWidgetAttributes,
  getWidgetRecord,
  isWidgetVisible,
  updateWidgetAttributes,
  updateWidgetPosition,
  updateWidgetVisible,
} from '#player/runtime/widgetAccess.ts'
import type { Position } from '#work/records.ts'

import { getWidgetAnimation, playWidgetAnimation } from '../shared/widgetAnimation.ts'
import { hasErrorMessage, type InputAttributes } from './inputModel.ts'

export const onInputChange = registersFor('CHANGE')
export const emitInputChange = emits('CHANGE')
export const onInputFocus = registersFor('FOCUS')
export const emitInputFocus = emits('FOCUS')
export const onInputBlur = registersFor('BLUR')
export const emitInputBlur = emits('BLUR')

export const getInputWidgetWidth = sizeGetter('width')
export const getInputWidgetPositionX = positionGetter('x')
export const getInputWidgetPositionY = positionGetter('y')
export const getInputWidgetVisible = (id: string) => isWidgetVisible(id)
export const getInputWidgetDisabled = attributeGetter<InputAttributes>('disabled')
export const getInputWidgetColor = attributeGetter<InputAttributes>('color')
export const getInputWidgetValue = attributeGetter<InputAttributes>('value')
export const getInputWidgetPlaceholder = attributeGetter<InputAttributes>('placeholder')
export const getInputWidgetMode = attributeGetter<InputAttributes>('mode')
export const getInputWidgetSizeType = attributeGetter<InputAttributes>('sizeType')
export const getInputWidgetErrorMessage = (id: string) =>
  getWidgetAttributes<InputAttributes>(id)?.errorMessage || ''
export const checkIfInputWidgetHasErrorMessage = (id: string): boolean =>
  hasErrorMessage(getWidgetAttributes<InputAttributes>(id) ?? {})

export const setInputWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
export const setInputWidgetPosition = (id: string, position: Position): void =>
  updateWidgetPosition(id, position)
export const setInputWidgetPositionX = positionSetter('x')
export const setInputWidgetPositionY = positionSetter('y')
export const setInputWidgetWidth = sizeSetter('width')
export const setInputWidgetColor = attributeSetter<InputAttributes>('color')
export const setInputWidgetDisabled = attributeSetter<InputAttributes>('disabled')
export const setInputWidgetMode = attributeSetter<InputAttributes>('mode')
export const setInputWidgetSizeType = attributeSetter<InputAttributes>('sizeType')
export const setInputWidgetValue = textAttributeSetter<InputAttributes>('value')
export const setInputWidgetPlaceholder = textAttributeSetter<InputAttributes>('placeholder')

/** Shows the message under the field, and shakes the field if the work says so. */
export function setInputWidgetErrorMessage(id: string, message: unknown): void {
  setErrorText(id, message)
  const widget = getWidgetRecord(id)
  if (!widget?.animationRecord) return
  const { mode } = widget.attributes as InputAttributes
  const name = getWidgetAnimation('error', widget.animationRecord, mode)
  playWidgetAnimation(id, 'INPUT_WIDGET', name)
}

export const unsetInputWidgetErrorMessage = (id: string): void =>
  updateWidgetAttributes<InputAttributes>(id, { errorMessage: undefined })

const setErrorText = textAttributeSetter<InputAttributes>('errorMessage')
