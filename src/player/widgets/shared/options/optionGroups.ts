// The operations on options that radio and check-box groups share. Where the two differ, it's in what
// they log: programs' authors know these records.
import type { RuntimeMessageId } from '#base/messages.ts'
import { toNumber, valueToText } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { checkNumber } from '#player/runtime/argumentChecks.ts'
import {
  getWidgetAttributes,
  getWidgetRecord,
  updateWidgetAttributes,
} from '#player/runtime/widgetAccess.ts'

import {
  MAX_OPTION_COUNT,
  MAX_OPTION_TEXT_LENGTH,
  type OptionGroupAttributes,
  type OptionRecord,
} from './optionModel.ts'

type LogType = 'warning' | 'error'

/** How a group refuses a position. A refused position may still name an option: the text "2" does. */
interface PositionChecks {
  /** For what is no number; without it that goes unsaid. */
  notNumber?: LogType
  /** In place of the widget's title. */
  name?: string
  noOption?: LogType
  /** For positions that no group can have. */
  beyondLimit?: RuntimeMessageId
}

export const getOptions = (id: string): OptionRecord[] => storedOptions(id) ?? []

export const storeOptions = (id: string, options: OptionRecord[]): void =>
  updateWidgetAttributes<OptionGroupAttributes>(id, { options })

/** No group can have such a position or count. */
export const isBeyondLimit = (number: number): boolean => number > MAX_OPTION_COUNT || number < 0

/** Tells the author of a wrong position. Gives the option's index; nothing when there is no such option. */
export function checkOptionPosition(
  id: string,
  position: unknown,
  { notNumber, name, noOption = 'warning', beyondLimit }: PositionChecks = {},
): number | undefined {
  const title = titleOf(id)
  if (notNumber) checkNumber('', position, name ?? title, notNumber)
  const options = getOptions(id)
  const number = toNumber(position)
  if (!(number >= 1 && number <= options.length)) {
    WidgetValidator.log({
      type: noOption,
      messageId: (isBeyondLimit(number) && beyondLimit) || 'indexOutOfRange',
      values: { name: title, index: position },
    })
  }
  return options[number - 1] ? number - 1 : undefined
}

export function changeOption(id: string, index: number, change: Partial<OptionRecord>): void {
  const options = [...getOptions(id)]
  options[index] = { ...options[index]!, ...change }
  storeOptions(id, options)
}

export const warn = (id: string, messageId: RuntimeMessageId): void =>
  WidgetValidator.log({ messageId, values: { name: titleOf(id) } })

// The members that both groups have

export function getHeadline(id: string): string {
  const { headlineVisible, headline } = attributesOf(id)
  return (headlineVisible && headline) || ''
}

export const setHeadline = (id: string, text: unknown): void =>
  updateWidgetAttributes<OptionGroupAttributes>(id, { headline: toOptionText(text) })

export const getOptionCount = (id: string): number => getOptions(id).length

export const optionContentGetter =
  (checks: PositionChecks) =>
  (id: string, position: unknown): string => {
    const index = checkOptionPosition(id, position, {
      ...checks,
      beyondLimit: 'getExceedingTheMaximumLimitOfRadio',
    })
    return index === undefined ? '' : getOptions(id)[index]!.content
  }

export const optionContentSetter =
  (checks: PositionChecks) =>
  (id: string, position: unknown, content: unknown): void => {
    const index = checkOptionPosition(id, position, {
      ...checks,
      beyondLimit: 'setExceedingTheMaximumLimitOfRadio',
    })
    if (index !== undefined) changeOption(id, index, { content: toOptionText(content) })
  }

export function setOptionFeedback(id: string, position: unknown, state: unknown): void {
  const index = checkOptionPosition(id, position, { notNumber: 'error' })
  if (index !== undefined) changeOption(id, index, { state: state as string })
}

export const clearSelection = (id: string): void => changeAllOptions(id, { isSelected: false })

/** Also gives disabled options back: they share the field with the feedback. */
export const clearFeedback = (id: string): void => changeAllOptions(id, { state: 'none' })

export const optionRemover =
  (checks: PositionChecks) =>
  (id: string, position: unknown): void => {
    const index = checkOptionPosition(id, position, checks)
    if (index === undefined) return
    storeOptions(
      id,
      getOptions(id).filter((_, other) => other !== index),
    )
  }

export function pushOption(id: string, content: unknown): void {
  const options = storedOptions(id)
  if (!options) return
  if (options.length >= MAX_OPTION_COUNT) return warn(id, 'outMaxRange')
  storeOptions(id, [...options, newOption(content)])
}

/** Cuts the list, or fills it with blank options up to the limit. */
export function setOptionCount(id: string, count: unknown, refusal: RuntimeMessageId): void {
  checkNumber('', count, titleOf(id))
  const number = toNumber(count)
  if (!(number >= 1 && number <= MAX_OPTION_COUNT)) warn(id, refusal)
  const options = getOptions(id)
  const missing = Math.min(number, MAX_OPTION_COUNT) - options.length
  if (missing > 0) {
    const blanks = Array.from({ length: Math.ceil(missing) }, () => newOption(''))
    storeOptions(id, [...options, ...blanks])
  } else {
    storeOptions(id, Number.isNaN(number) ? options : options.slice(0, number))
  }
}

export const hasOptions = (id: string): boolean => storedOptions(id) !== undefined

const storedOptions = (id: string) => attributesOf(id).options

const attributesOf = (id: string): OptionGroupAttributes => getWidgetAttributes(id) ?? {}

const titleOf = (id: string) => getWidgetRecord(id)?.title

function changeAllOptions(id: string, change: Partial<OptionRecord>): void {
  if (!hasOptions(id)) return
  storeOptions(
    id,
    getOptions(id).map((option) => ({ ...option, ...change })),
  )
}

const newOption = (content: unknown): OptionRecord => ({
  content: toOptionText(content),
  state: 'none',
})

const toOptionText = (value: unknown) => valueToText(value).slice(0, MAX_OPTION_TEXT_LENGTH)
