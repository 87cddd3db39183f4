// Makers for the getters and setters that programs call on widgets. Each operation stands, written out
// under its own name, in its widget's folder.
import { toHex8Color } from '#base/colours.ts'
import { valueToText } from '#base/values.ts'

import { checkColour } from './argumentChecks.ts'
import {
  getWidgetAttributes,
  getWidgetPosition,
  getWidgetSize,
  updateWidgetAttributes,
  updateWidgetPosition,
  updateWidgetSize,
} from './widgetAccess.ts'

export const attributeGetter = (key: string) => (id: string) => getWidgetAttributes(id)?.[key]

export const positionGetter = (key: 'x' | 'y') => (id: string) => getWidgetPosition(id)?.[key]

export const sizeGetter = (key: 'width' | 'height') => (id: string) => getWidgetSize(id)?.[key]

/** Stores the value as it comes. */
export const attributeSetter =
  (key: string) =>
  (id: string, value: unknown): void =>
    updateWidgetAttributes(id, { [key]: value })

export const textAttributeSetter =
  (key: string) =>
  (id: string, value: unknown): void =>
    updateWidgetAttributes(id, { [key]: valueToText(value) })

export const positionSetter =
  (key: 'x' | 'y') =>
  (id: string, value: unknown): void =>
    updateWidgetPosition(id, { [key]: value })

export const sizeSetter =
  (key: 'width' | 'height') =>
  (id: string, value: unknown): void =>
    updateWidgetSize(id, { [key]: value })

/** Refuses what is no colour; stores "#" and eight digits. */
export const colourAttributeSetter =
  (key: string) =>
  (id: string, colour: unknown): void => {
    if (checkColour(id, colour)) updateWidgetAttributes(id, { [key]: toHex8Color(colour) })
  }
