// Makers for the getters and setters that programs call on widgets. Each operation stands, written out
// under its own name, in its widget's folder.
import { toHex8Color } from '#base/colours.ts'
import { valueToText } from '#base/values.ts'

import { checkColour } from './argumentChecks.ts'
import {
  getWidgetAttributes,
  getWidgetPosition,
  getWidgetSize,
  updateWidgetAttribute,
  updateWidgetPosition,
  updateWidgetSize,
} from './widgetAccess.ts'

/** Callers name the type of the attributes: a misspelt one doesn't compile. */
type NameIn<Attributes> = keyof NoInfer<Attributes> & string

export const attributeGetter =
  <Attributes>(key: NameIn<Attributes>) =>
  (id: string) =>
    getWidgetAttributes(id)?.[key]

export const positionGetter = (key: 'x' | 'y') => (id: string) => getWidgetPosition(id)?.[key]

export const sizeGetter = (key: 'width' | 'height') => (id: string) => getWidgetSize(id)?.[key]

/** Stores the value as it comes. */
export const attributeSetter =
  <Attributes>(key: NameIn<Attributes>) =>
  (id: string, value: unknown): void =>
    updateWidgetAttribute(id, key, value)

export const textAttributeSetter =
  <Attributes>(key: NameIn<Attributes>) =>
  (id: string, value: unknown): void =>
    updateWidgetAttribute(id, key, valueToText(value))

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
  <Attributes>(key: NameIn<Attributes>) =>
  (id: string, colour: unknown): void => {
    if (checkColour(id, colour)) updateWidgetAttribute(id, key, toHex8Color(colour))
  }
