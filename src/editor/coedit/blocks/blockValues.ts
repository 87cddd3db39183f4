// What the members of saved blocks and comments may hold. Values from outside are checked on both ways.
import { I } from '#blocks/tamber.ts'

export const isText = (value: unknown): value is string => typeof value === 'string'
export const isTruthValue = (value: unknown): value is boolean => typeof value === 'boolean'
export const isVisibility = (value: unknown): value is I.BlockVisibility =>
  Object.values(I.BlockVisibility).some((visibility) => visibility === value)
/** A place or a size. */
export const isPair = (value: unknown): value is [number, number] =>
  Array.isArray(value) && value.length === 2 && value.every((part) => typeof part === 'number')

/** Numbers that are texts are stored under another name: gives the other one of the two. */
export const getPartnerName = (fieldName: string): string | undefined =>
  ({ NUM: 'TEXT', TEXT: 'NUM' })[fieldName]
