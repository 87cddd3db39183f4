// Calls as the programs of the blocks write them. Codes of inputs come as they are: "" for an empty one.
import type { OperationName, SchedulerCall } from './operationNames.ts'

/** How programs call a value that an event or a loop brings. Widgets' authors choose the keys freely. */
export const eventParamName = (key: string): string =>
  `_param_${key.replace(/[^\p{ID_Continue}$]/gu, '$')}`

/** Texts of the 2017 edition of the language can't hold these two line ends. */
export const quoteJson = (value: string | number | boolean | object): string =>
  JSON.stringify(value)
    .replace(/\u2028/g, '\\u2028')
    .replace(/\u2029/g, '\\u2029')

/** An empty code is `undefined` where something follows it: one bare comma stops the whole program. */
export const joinArguments = (args: readonly string[], isFollowed = false): string =>
  args
    .map((code, index) => code || (isFollowed || index < args.length - 1 ? 'undefined' : ''))
    .join(', ')

const interfaceOf = (isExtension: boolean) => (isExtension ? 'ToviExtension' : 'Tovi')

/** With a body, the last argument is a function of it. */
export function callStatement(
  operation: OperationName,
  args: readonly string[] = [],
  body = '',
  params: readonly string[] = [],
  isExtension = false,
): string {
  const handler = body && ` async function(${params.join(', ')}) {\n${body}}`
  return `${interfaceOf(isExtension)}.${operation}(${withHandler(args, handler)});\n`
}

export const awaitCallStatement = (...call: Parameters<typeof callStatement>): string =>
  `await ${callStatement(...call)}`

/** The body runs as a handler that the scheduler can hold up and end. */
export function planCallStatement(
  operation: OperationName,
  args: readonly string[] = [],
  body = '',
): string {
  const handler = body && ` asyncScheduler.plan(async function() {\n${body}})`
  return `Tovi.${operation}(${withHandler(args, handler)});\n`
}

export const callExpression = (
  operation: OperationName,
  args: readonly string[] = [],
  isExtension = false,
): string => `${interfaceOf(isExtension)}.${operation}(${joinArguments(args)})`

export const awaitCallExpression = (
  operation: OperationName,
  args: readonly string[] = [],
): string => `await ${callExpression(operation, args)}`

export function awaitLoopStatement(
  loop: SchedulerCall,
  body = '',
  args?: readonly string[],
  params: readonly string[] = [],
): string {
  const pass = body && `async function(${params.join(', ')}) {\n${body}}`
  return `await ${loop}(${pass}${pass && args ? ', ' : ''}${joinArguments(args ?? [])});\n`
}

/** Of all other values only the number 0 counts as false. */
export const booleanConditionThunk = (condition: string, expected: boolean): string =>
  // Parameters of functions may be called "value", but never begin with "$".
  `async function () {
    const $value = ${condition};
    return (typeof $value === "boolean" ? $value : $value !== 0) === ${expected};
  }`

function withHandler(args: readonly string[], handler: string): string {
  if (!handler) return joinArguments(args)
  return args.length > 0 ? `${joinArguments(args, true)}, ${handler}` : handler
}
