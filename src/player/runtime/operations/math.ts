// Numbers, truth values and comparisons. What has no number form counts as not-a-number.
import { isDeepEqual } from '#base/deepValues.ts'
import { roundHalfUp, roundToTwoDecimals } from '#base/numbers.ts'
import { hasOwn, isNumberOrText, isTruthy, toNumber, toText, unifyLetters } from '#base/values.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { calculateExactly } from '../exactMath.ts'
import { evaluateFormula } from '../formulas.ts'

/**
 * mathOperation looks operators up among these keys, so a new entry here also needs its
 * calculation in calculateExactly.
 */
export const EMathOperatorType = {
  ADD: 'ADD',
  MINUS: 'MINUS',
  MULTIPLY: 'MULTIPLY',
  DIVIDE: 'DIVIDE',
  POWER: 'POWER',
} as const

export const EMathNumberPropertyType = {
  EVEN: 'EVEN',
  ODD: 'ODD',
  PRIME: 'PRIME',
  WHOLE: 'WHOLE',
  POSITIVE: 'POSITIVE',
  NEGATIVE: 'NEGATIVE',
} as const

export const ELogicOperatorType = { AND: 'AND', OR: 'OR' } as const

export const EComplexMathOperationType = {
  ROOT: 'ROOT',
  ABS: 'ABS',
  NEG: 'NEG',
  LN: 'LN',
  LOG10: 'LOG10',
  EXP: 'EXP',
  POW10: 'POW10',
} as const

export const EMathTrigType = {
  SIN: 'SIN',
  COS: 'COS',
  TAN: 'TAN',
  ASIN: 'ASIN',
  ACOS: 'ACOS',
  ATAN: 'ATAN',
} as const

export const EMathRoundType = { ROUND: 'ROUND', CEIL: 'CEIL', FLOOR: 'FLOOR' } as const

/**
 * The keys differ from the values here. compareNumbers knows only the values, so it must be given
 * 'LTE' and not 'LESS_THAN_OR_EQUAL'.
 */
export const ECompareNumbersType = {
  EQUAL: 'EQ',
  UNEQUAL: 'NEQ',
  LESS_THAN: 'LT',
  LESS_THAN_OR_EQUAL: 'LTE',
  GREATER_THAN: 'GT',
  GREATER_THAN_OR_EQUAL: 'GTE',
} as const

/** Exact for numbers. Adding joins texts, too. */
export function mathOperation(operator: string, a: unknown, b: unknown): number | string | void {
  // Plain division answers for the number 0, whatever the first value is, before the checks of
  // kind: 5 by 0 gives Infinity and 0 by 0 gives NaN, without a message. The text "0" doesn't
  // count here.
  if (operator === 'DIVIDE' && b === 0) return toNumber(a) / b
  if (typeof a === 'number' && typeof b === 'number') {
    // An own key is required, so that an inherited name such as toString isn't taken for an
    // operator. Unknown ones give undefined.
    return hasOwn(EMathOperatorType, operator)
      ? calculateExactly(operator as keyof typeof EMathOperatorType, a, b)
      : undefined
  }
  // At least one value is no number from here on. Texts aren't converted: "5" minus 2 logs an
  // error and gives undefined.
  if (operator !== 'ADD') {
    return WidgetValidator.log({ type: 'error', messageId: 'operationArgumentTypeError' })
  }
  // Two numbers were added above, so this joins: 1 and "2" give "12".
  if (isNumberOrText(a) && isNumberOrText(b)) return toText(a) + toText(b)
  WidgetValidator.log({ type: 'error', messageId: 'additionArgumentTypeError' })
}

/** Both bounds can come out, each half as often as a number between them. */
export function getRandomInteger(a: unknown, b: unknown): number {
  const [first, second] = [toNumber(a), toNumber(b)]
  const high = roundHalfUp(Math.max(first, second))
  const low = roundHalfUp(Math.min(first, second))
  // With bounds 1 and 3 the product runs from 0 to just under 2. It rounds to 0 below 0.5, to 1
  // below 1.5 and else to 2, so 1, 2 and 3 come out in the proportion 1 : 2 : 1.
  return roundHalfUp(Math.random() * (high - low)) + low
}

export function determineNumberType(property: string, value: unknown): boolean | undefined {
  const number = toNumber(value)
  switch (property) {
    case 'EVEN':
      return number % 2 === 0
    case 'ODD':
      // The remainder keeps the sign of the number: -3 % 2 is -1, hence the absolute value. 1.5 is
      // neither odd nor even.
      return Math.abs(number % 2) === 1
    case 'PRIME':
      return isPrime(number)
    case 'WHOLE':
      // Looks at the value as given, not at its number form, so a text is never whole.
      return typeof value === 'number' && Math.floor(value) === value
    case 'POSITIVE':
      return number > 0
    case 'NEGATIVE':
      return number < 0
    default:
      return undefined
  }
}

function isPrime(number: number): boolean {
  // Infinity has to leave here, as the loop below would never end for it.
  if (!Number.isInteger(number) || number < 2) return false
  if (number === 2 || number === 3) return true
  if (number % 2 === 0 || number % 3 === 0) return false
  // Primes above 3 lie one below or one above a multiple of 6, so the divisors tried are 5 and 7,
  // 11 and 13, and so on. 49 has the root 7 and fails in the first round, by 7.
  for (let divisor = 5; divisor <= Math.sqrt(number); divisor += 6) {
    if (number % divisor === 0 || number % (divisor + 2) === 0) return false
  }
  return true
}

/**
 * A second number of 0 gives false, since the remainder is then NaN.
 */
export const checkDivisibility = (a: unknown, b: unknown): boolean => remainderOperation(a, b) === 0

/** Has the sign of the first number. */
export const remainderOperation = (a: unknown, b: unknown): number => toNumber(a) % toNumber(b)

/** Gives one of the two values itself, not its truth. */
export function logicOperation(operator: string, a: unknown, b: unknown): unknown {
  // Any operator but AND is treated as OR. For false and 5, AND gives false and OR gives 5.
  const isFirst = operator === 'AND' ? !isTruthy(a) : isTruthy(a)
  return isFirst ? a : b
}

export const calculateMathExpression = (formula: unknown): number =>
  evaluateFormula(toText(formula))

export function complexMathOperation(operator: string, value: unknown): number | undefined {
  const number = toNumber(value)
  switch (operator) {
    case 'ROOT':
      return number ** 0.5
    case 'ABS':
      return Math.abs(number)
    case 'NEG':
      return -number
    case 'LN':
      return Math.log(number)
    case 'LOG10':
      // For 1000 this gives 2.9999999999999996, which stored works count on.
      return Math.log(number) / Math.log(10)
    case 'EXP':
      return Math.E ** number
    case 'POW10':
      return 10 ** number
    default:
      return undefined
  }
}

/** Angles are in degrees, results have two decimals. */
export function mathTrig(operator: string, value: unknown): number | undefined {
  const number = toNumber(value)
  const radians = (number * Math.PI) / 180
  // The inverse functions take the number as a ratio and leave radians unused: ASIN of 1 is half
  // of pi, which becomes 90.
  const toDegrees = (angle: number) => (angle / Math.PI) * 180
  switch (operator) {
    case 'SIN':
      return roundToTwoDecimals(Math.sin(radians))
    case 'COS':
      return roundToTwoDecimals(Math.cos(radians))
    case 'TAN':
      return roundToTwoDecimals(Math.tan(radians))
    case 'ASIN':
      return roundToTwoDecimals(toDegrees(Math.asin(number)))
    case 'ACOS':
      return roundToTwoDecimals(toDegrees(Math.acos(number)))
    case 'ATAN':
      return roundToTwoDecimals(toDegrees(Math.atan(number)))
    default:
      return undefined
  }
}

export function mathRound(operator: string, value: unknown): number | undefined {
  const number = toNumber(value)
  switch (operator) {
    case 'ROUND':
      return roundHalfUp(number)
    case 'CEIL':
      return Math.ceil(number)
    case 'FLOOR':
      return Math.floor(number)
    default:
      return undefined
  }
}

/** Equal means equal in content and kind. The order of two texts is that of their characters' codes. */
export function compareNumbers(operator: string, a: unknown, b: unknown): boolean | undefined {
  if (operator === 'EQ') return isDeepEqual(unifyLetters(a), unifyLetters(b))
  if (operator === 'NEQ') return !compareNumbers('EQ', a, b)
  // If either side becomes NaN, all four order comparisons are false, so a false LT doesn't imply
  // a true GTE.
  const [first, second] = inOneKind(a, b)
  switch (operator) {
    case 'LT':
      return first < second
    case 'LTE':
      return first <= second
    case 'GT':
      return first > second
    case 'GTE':
      return first >= second
    default:
      return undefined
  }
}

/**
 * Lists and dictionaries count as texts here, null doesn't. Both sides must be texts to be
 * compared as such: "10" comes before "9", but the number 10 is greater than "9".
 */
function inOneKind(a: unknown, b: unknown): [string, string] | [number, number] {
  const isText = (value: unknown) =>
    typeof value === 'string' || (typeof value === 'object' && value !== null)
  return isText(a) && isText(b) ? [toText(a), toText(b)] : [toNumber(a), toNumber(b)]
}
