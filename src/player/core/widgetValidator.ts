// The checks of the operations. A failed check writes one record to the runtime log and returns false;
// the operation then decides whether it goes on.
import { formatIntlMessage, toPlayerMessageKey, type RuntimeMessageId } from '#base/messages.ts'
import { isPlainObject, toNumber, toText } from '#base/values.ts'

import { currentPlace, runtimeLog, type MessageValues, type RuntimeLogType } from './runtimeLog.ts'

export interface RuntimeLogInput {
  /** "warning" when absent. */
  type?: RuntimeLogType
  messageId?: RuntimeMessageId
  /** A finished text, when there is no id. */
  message?: string
  values?: MessageValues
  widgetId?: string
}

interface RuleOptions {
  value?: unknown
  message?: string
  trim?: boolean
}

interface RuleCheck {
  ruleKey: string
  /** The rule's value itself, or a record with it. */
  ruleOptions: unknown
  inputValue: unknown
  values?: MessageValues
  widgetId?: string
}

export const WidgetValidator = {
  condition(isMet: unknown, input: RuntimeLogInput): boolean {
    if (!isMet) WidgetValidator.log(input)
    return Boolean(isMet)
  },

  range(value: number, { min, max }: { min?: number; max?: number }, input: RuntimeLogInput) {
    const isInside = (min === undefined || value >= min) && (max === undefined || value <= max)
    return WidgetValidator.condition(isInside, input)
  },

  emptyContent: (value: unknown, input: RuntimeLogInput): boolean =>
    WidgetValidator.condition(value, input),

  isNumber: (value: unknown, input: RuntimeLogInput): value is number =>
    WidgetValidator.condition(typeof value === 'number', input),

  validate({ ruleKey, ruleOptions, inputValue, values, widgetId }: RuleCheck): boolean {
    const rule = rules.get(ruleKey)
    if (!rule) {
      console.error('validator is not found', ruleKey)
      return true
    }
    let isValid = true
    try {
      const options: RuleOptions = isPlainObject(ruleOptions) ? ruleOptions : { value: ruleOptions }
      isValid = rule(options, inputValue)
      if (!isValid) {
        // The formatter takes only texts: it would turn a truth value into a list.
        const texts = Object.entries({ ...values, ruleValue: options.value, inputValue })
        const message = formatIntlMessage(
          options.message || `WidgetValidators.${ruleKey}`,
          Object.fromEntries(texts.map(([name, value]) => [name, toText(value)])),
        )
        WidgetValidator.log({ type: 'error', message, widgetId })
      }
    } catch (error) {
      console.error('validate error', error)
    }
    return isValid
  },

  log({ type, messageId, message, values, widgetId }: RuntimeLogInput): void {
    const text = messageId ? toPlayerMessageKey(messageId) : message
    if (!text) throw new Error('message not set')
    runtimeLog.push({
      type: type || 'warning',
      message: text,
      values,
      widgetId: widgetId || '',
      ...currentPlace(),
    })
  },
}

type Rule = (options: RuleOptions, input: unknown) => boolean

const textLength = ({ trim }: RuleOptions, input: unknown) =>
  (trim ? toText(input).trim() : toText(input)).length

const rules = new Map<string, Rule>([
  ['string.notEmpty', (options, input) => (textLength(options, input) === 0) !== options.value],
  ['string.maxLength', (options, input) => textLength(options, input) <= toNumber(options.value)],
  ['string.minLength', (options, input) => textLength(options, input) >= toNumber(options.value)],
  // Both bounds are inside, whatever the names say.
  ['number.greaterThan', ({ value }, input) => toNumber(input) >= toNumber(value)],
  ['number.lessThan', ({ value }, input) => toNumber(input) <= toNumber(value)],
  ['number.isInteger', (_, input) => Number.isInteger(toNumber(input))],
])
