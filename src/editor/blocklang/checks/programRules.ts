// Reads program text and finds what its author should hear of.
import {
  type AnyNode,
  type Comment,
  type FunctionDeclaration,
  getLineInfo,
  parse,
  type Position,
} from 'acorn'

import { parseBlockInfoComment } from '../program/blockInfo.ts'

type Finding =
  /** Some ways through the function give a value, others don't. */
  | { rule: 'consistent-return'; functionName: string }
  /** The block is told by its comment in the program. */
  | {
      rule: 'no-syntax-error' | 'no-loop-control-outside-loop' | 'widgets-must-exists'
      block: Map<string, string>
    }

/** A text that can't be parsed has that as its only finding, at the nearest block that has a comment. */
export function lintGeneratedCode(text: string, widgetIds: ReadonlySet<string>): Finding[] {
  const comments: Comment[] = []
  let program: AnyNode
  try {
    program = parse(text, { ecmaVersion: 'latest', onComment: comments })
  } catch (error) {
    const { loc } = error as { loc: Position }
    return [{ rule: 'no-syntax-error', block: parseBlockInfoComment(text, loc) }]
  }
  const blockAt = ({ start }: { start: number }) =>
    parseBlockInfoComment(text, getLineInfo(text, start))
  return [
    ...comments
      .filter((comment) => namesMissingWidget(comment, widgetIds))
      .map((comment) => ({ rule: 'widgets-must-exists' as const, block: blockAt(comment) })),
    ...findPartialReturns(program),
    ...findMisplacedControls(program, false).map((call) => ({
      rule: 'no-loop-control-outside-loop' as const,
      block: blockAt(call),
    })),
  ]
}

function namesMissingWidget({ type, value }: Comment, widgetIds: ReadonlySet<string>): boolean {
  // What people write themselves are line comments.
  const widgetId = type === 'Block' && /\bwidgetId=([^;]+)/.exec(value)?.[1]?.trim()
  return Boolean(widgetId) && !widgetIds.has(widgetId as string)
}

const LOOPS = new Set([
  'loopFinitely',
  'loopConditionally',
  'loopInfinitely',
  'loopStep',
  'loopStepClosedRange',
  'listForEach',
])
const LOOP_CONTROLS = new Set(['breakLoop', 'continueLoop'])

/** The calls that leave or go on with a loop where there is none. */
function findMisplacedControls(node: AnyNode, isInLoop: boolean): AnyNode[] {
  const operation = getSchedulerOperation(node)
  if (LOOP_CONTROLS.has(operation)) return isInLoop ? [] : [node]
  // The body of a loop is a function, the first argument. All functions in it belong to the loop.
  const body = LOOPS.has(operation) && node.type === 'CallExpression' && node.arguments[0]
  return childrenOf(node).flatMap((child) =>
    findMisplacedControls(child, isInLoop || (child === body && isFunction(child))),
  )
}

function getSchedulerOperation(node: AnyNode): string {
  if (node.type !== 'CallExpression' || node.callee.type !== 'MemberExpression') return ''
  const { object, property, computed } = node.callee
  const isScheduler = object.type === 'Identifier' && object.name === 'asyncScheduler'
  return isScheduler && !computed && property.type === 'Identifier' ? property.name : ''
}

/** The app's functions stand at the top of the text. */
const findPartialReturns = (program: AnyNode): Finding[] =>
  childrenOf(program)
    .filter((node): node is FunctionDeclaration => node.type === 'FunctionDeclaration')
    .filter(({ body }) => givesValue(body) && !alwaysEnds(body))
    .map(({ id }) => ({ rule: 'consistent-return', functionName: id.name }))

const givesValue = (node: AnyNode): boolean =>
  node.type === 'ReturnStatement'
    ? Boolean(node.argument)
    : !isFunction(node) && childrenOf(node).some(givesValue)

function alwaysEnds(node: AnyNode | null | undefined): boolean {
  switch (node?.type) {
    case 'ReturnStatement':
    case 'ThrowStatement':
      return true
    case 'BlockStatement':
      return node.body.some(alwaysEnds)
    case 'IfStatement':
      return alwaysEnds(node.consequent) && alwaysEnds(node.alternate)
    case 'TryStatement':
      return alwaysEnds(node.block) && alwaysEnds(node.handler?.body)
    default:
      return false
  }
}

const isFunction = ({ type }: AnyNode) =>
  type === 'FunctionDeclaration' ||
  type === 'FunctionExpression' ||
  type === 'ArrowFunctionExpression'

const childrenOf = (node: AnyNode): AnyNode[] => Object.values(node).flat().filter(isNode)

const isNode = (value: unknown): value is AnyNode =>
  typeof value === 'object' && value !== null && 'type' in value
