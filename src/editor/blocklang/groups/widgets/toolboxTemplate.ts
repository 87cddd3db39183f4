import escape from 'lodash/escape.js'

import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'

import { TOOLBOX_GAP_SEPARATOR } from '../../registry/toolboxXml.ts'
import { registerFlyoutLineLabels } from '../../toolbox/flyoutLabels.ts'
import { mutationXml } from './widgetShapes.ts'

/** Where each kind begins; authors of widgets put their own blocks between these numbers. */
const BlockOrder = {
  EVENTORDER: 10_000,
  METHODORDER: 20_000,
  SETORDER: 30_000,
  GETORDER: 40_000,
} as const

/** What can be hidden and disabled comes last. */
const TRAILING_KEYS = ['__visible', '__disabled']
const TRAILING_SHIFT = 1000

/** Which member of the type a block is about, and how the lines above such blocks are known. */
const MEMBERS = {
  widget_event: { attribute: 'event', lineEnd: '' },
  widget_method: { attribute: 'method', lineEnd: '' },
  widget_set: { attribute: 'property', lineEnd: '-setter' },
  widget_get: { attribute: 'property', lineEnd: '-getter' },
} as const

interface Piece {
  order: number
  xml: string
}

/** The toolbox's blocks for a widget, or for any of its type: events, methods, setters, getters. */
export function buildWidgetBlockTemplate(
  widgetId: string,
  type: string,
  { events, methods, properties }: WidgetTypeDescriptor,
  isAnyWidget: boolean,
): string[] {
  const lines: { lineLabel: string; text: string }[] = []

  function makePiece(
    block: keyof typeof MEMBERS,
    key: string,
    order: number,
    { line, space }: { line?: string; space?: number } = {},
  ): Piece {
    const { attribute, lineEnd } = MEMBERS[block]
    const mutation = { widget_type: type, is_any_widget: String(isAnyWidget), [attribute]: key }
    let xml = `<block type="${block}" uncache="true">${mutationXml(mutation)}<field name="WIDGET_ID">${escape(widgetId)}</field></block>`
    if (line) {
      const lineLabel = `flyout-line-${type}-${attribute}-${key}${lineEnd}`
      lines.push({ lineLabel, text: line })
      xml = `<label type="${escape(lineLabel)}"></label>${xml}`
    }
    if (space) xml += `<sep gap="${Number(space)}"></sep>`
    return { order, xml }
  }

  const methodPieces: Piece[] = []
  for (const { key, blockOptions } of methods) {
    if (blockOptions?.generateBlock === false) continue
    const order = blockOptions?.order ?? BlockOrder.METHODORDER + methodPieces.length + 1
    methodPieces.push(makePiece('widget_method', key, order, blockOptions))
  }

  /** The usual ones, and those that come last. */
  function makeAccessors(accessor: 'setter' | 'getter'): [usual: Piece[], trailing: Piece[]] {
    const isSetter = accessor === 'setter'
    const start = isSetter ? BlockOrder.SETORDER : BlockOrder.GETORDER
    const usual: Piece[] = []
    const trailing: Piece[] = []
    for (const property of properties.filter(isSetter ? hasSetter : hasGetter)) {
      const { key, blockOptions } = property
      const options = blockOptions?.[accessor]
      const order = options?.order ?? start + usual.length + 1
      const isTrailing = TRAILING_KEYS.includes(key)
      const place = isTrailing ? order + TRAILING_SHIFT : order
      const piece = makePiece(isSetter ? 'widget_set' : 'widget_get', key, place, options)
      if (isTrailing) trailing.push(piece)
      else usual.push(piece)
    }
    return [usual, trailing]
  }
  const setters = makeAccessors('setter').flat()
  const [getters, trailingGetters] = makeAccessors('getter')

  const eventPieces = events.map(({ key, blockOptions }, index) =>
    makePiece(
      'widget_event',
      key,
      blockOptions?.order ?? BlockOrder.EVENTORDER + index + 1,
      blockOptions,
    ),
  )

  registerFlyoutLineLabels(lines, type)
  const withGap = (pieces: Piece[], order: number): Piece[] =>
    pieces.length > 0 ? [...pieces, { order, xml: TOOLBOX_GAP_SEPARATOR }] : []
  return [
    ...withGap(eventPieces, BlockOrder.EVENTORDER + 9999),
    ...withGap(methodPieces, BlockOrder.METHODORDER + 9999),
    ...withGap(setters, BlockOrder.SETORDER + 9999),
    ...getters,
    ...withGap(trailingGetters, BlockOrder.GETORDER + 500),
  ]
    .sort((a, b) => a.order - b.order)
    .map(({ xml }) => xml)
}

type Property = WidgetTypeDescriptor['properties'][number]

const hasGetter = ({ blockOptions }: Property): boolean =>
  blockOptions?.generateBlock !== false && blockOptions?.getter?.generateBlock !== false

function hasSetter({ readonly, blockOptions }: Property): boolean {
  const { generateBlock, setter } = blockOptions ?? {}
  if (setter) return setter.generateBlock !== false
  return generateBlock ?? !readonly
}
