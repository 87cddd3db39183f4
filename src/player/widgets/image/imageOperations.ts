import { emits, registersFor } from '#player/core/eventPairs.ts'
import { checkColour, checkImage } from '#player/runtime/argumentChecks.ts'
import {
  attributeGetter,
  attributeSetter,
  positionGetter,
  positionSetter,
  sizeGetter,
  sizeSetter,
} from '#player/runtime/attributeOperations.ts'
import {
  isWidgetVisible,
  updateWidgetAttributes,
  updateWidgetPosition,
  updateWidgetVisible,
} from '#player/runtime/widgetAccess.ts'
import type { ImageFileRecord, Position } from '#work/records.ts'

import type { ImageAttributes } from './imageModel.ts'

/** A press is told when the finger leaves, and always was. */
export const onImagePress = registersFor('PRESS_OUT')
export const emitImagePress = emits('PRESS_OUT')

export const getImageWidgetWidth = sizeGetter('width')
export const getImageWidgetHeight = sizeGetter('height')
export const getImageWidgetPositionX = positionGetter('x')
export const getImageWidgetPositionY = positionGetter('y')
export const getImageWidgetVisible = (id: string) => isWidgetVisible(id)
export const getImageWidgetBackgroundColor = attributeGetter<ImageAttributes>('backgroundColor')
export const getImageWidgetBorderRadius = attributeGetter<ImageAttributes>('borderRadius')
export const getImageWidgetResizeMode = attributeGetter<ImageAttributes>('resizeMode')
export const getImageWidgetImageId = attributeGetter<ImageAttributes>('fileId')

/** The address of a picture of the work, not of a widget. */
export const getImageFileUri = (file?: Pick<ImageFileRecord, 'cdnUrl'>): string | undefined =>
  file?.cdnUrl === undefined ? undefined : encodeURI(file.cdnUrl)

export const setImageWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
export const setImageWidgetPosition = (id: string, position: Position): void =>
  updateWidgetPosition(id, position)
export const setImageWidgetPositionX = positionSetter('x')
export const setImageWidgetPositionY = positionSetter('y')
export const setImageWidgetWidth = sizeSetter('width')
export const setImageWidgetHeight = sizeSetter('height')

/** Unlike a text's colours, this one is stored as it was given. */
export function setImageWidgetBackgroundColor(id: string, colour: unknown): void {
  if (checkColour(id, colour))
    updateWidgetAttributes<ImageAttributes>(id, { backgroundColor: colour })
}

export const setImageWidgetBorderRadius = attributeSetter<ImageAttributes>('borderRadius')
export const setImageWidgetResizeMode = attributeSetter<ImageAttributes>('resizeMode')

export function setImageWidgetImageId(id: string, image: unknown): void {
  if (checkImage(id, image)) updateWidgetAttributes<ImageAttributes>(id, { fileId: image })
}

export const setImageWidgetSourceFile = (id: string, file?: Pick<ImageFileRecord, 'id'>): void =>
  setImageWidgetImageId(id, file?.id)
