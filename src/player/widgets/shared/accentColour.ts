import { toCssColor } from '#base/colours.ts'

/** The colour that gives a widget its look. One that can't be read leaves the widget usable. */
export const accentColour = (colour: unknown): string => toCssColor(colour) ?? '#5DC5FB'
