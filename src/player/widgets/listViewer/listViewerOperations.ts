/*
 * Carries out what a program asks of a list viewer: its events, size, position, data source and
 * the slots of single rows. Setters check their arguments first and leave the list unchanged when
 * a check fails. A slot's value lives in one of two places: in the table, if the slot is bound to
 * a column and the attribute is one that columns supply, or else in listViewerChildOverrides under
 * the slot's key and the row number. Reading and writing must choose between the two by the same
 * test, or a program would not get back what it set.
 */
import { isValidColor } from '#base/colours.ts'
import { hasOwn, isPlainObject, toJsonText, toText } from '#base/values.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { listViewerChildOverrides, tableDataMap } from '#player/core/runtimeDataMaps.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'
import { checkNumber, checkRange } from '#player/runtime/argumentChecks.ts'
import {
  attributeSetter,
  positionGetter,
  positionSetter,
  sizeGetter,
} from '#player/runtime/attributeOperations.ts'
import { redrawListViewer, redrawListViewers } from '#player/runtime/listViewerUpdates.ts'
import { storeTable } from '#player/runtime/tableStorage.ts'
import {
  getWidgetAttributes,
  updateWidgetAttributes,
  updateWidgetSize,
  updateWidgetVisible,
} from '#player/runtime/widgetAccess.ts'
import type { GridRecord } from '#work/records.ts'

import {
  LIST_VIEWER_MAX_HEIGHT,
  LIST_VIEWER_MAX_WIDTH,
  LIST_VIEWER_MIN_HEIGHT,
  LIST_VIEWER_MIN_WIDTH,
  slotKey,
  type ListViewerAttributes,
} from './listViewerModel.ts'

type PressedRow = number | ''

export const onListViewerPress = registersFor('PRESS')
/** The row counts from 1; a press beside the rows brings the empty text. */
export const emitListViewerPress = emits<[row: PressedRow]>('PRESS', 1)
/**
 * Slots use the same event name as the list itself, so the name alone does not tell their presses
 * apart.
 */
export const onListViewerChildWidgetPress = registersFor('PRESS')
export const emitListViewerChildWidgetPress = emits<[row: number]>('PRESS', 1)

export const getListViewerWidgetWidth = sizeGetter('width')
export const getListViewerWidgetHeight = sizeGetter('height')
export const getListViewerWidgetPositionX = positionGetter('x')
export const getListViewerWidgetPositionY = positionGetter('y')

/**
 * Only numbers are held against the range here: 150 is below 200 and changes nothing. A value of
 * another type goes on to updateWidgetSize as it is.
 */
export function setListViewerWidgetWidth(id: string, width: unknown): void {
  const bounds = { min: LIST_VIEWER_MIN_WIDTH, max: LIST_VIEWER_MAX_WIDTH }
  if (typeof width === 'number' && !checkRange(id, width, bounds)) return
  updateWidgetSize(id, { width })
}

/**
 * Works as for the width, with a range from 100 to 926.
 */
export function setListViewerWidgetHeight(id: string, height: unknown): void {
  const bounds = { min: LIST_VIEWER_MIN_HEIGHT, max: LIST_VIEWER_MAX_HEIGHT }
  if (typeof height === 'number' && !checkRange(id, height, bounds)) return
  updateWidgetSize(id, { height })
}

export const setListViewerWidgetPositionX = positionSetter('x')
export const setListViewerWidgetPositionY = positionSetter('y')
export const setListViewerWidgetVisible = (id: string, visible: unknown): void =>
  updateWidgetVisible(id, visible)
export const setListViewerWidgetDisabled = attributeSetter<ListViewerAttributes>('disabled')

/** A table by its name, a cloud table by its number. */
export function getListViewerWidgetDataSource(id: string): string | number {
  const source = attributesOf(id).dataSource || ''
  // A number has no table here and comes back as it is, and so does an id whose table is not in
  // the map.
  return tableOf(source)?.name ?? source
}

/** Takes a table's name or id. The columns of the former one are gone from all slots. */
export function setListViewerWidgetDataSource(id: string, source: unknown): void {
  if (!checkText(id, source, '数据源')) return
  // A name goes before an id. If several tables share the name, the one that entered the map last
  // is taken.
  const named = [...tableDataMap.values()].filter(({ name }) => name === source).pop()
  const table = named ?? tableDataMap.get(source)
  const input = { messageId: 'listViewerDataSourceNotExists', widgetId: id } as const
  if (!WidgetValidator.condition(table, input)) return
  const { templateSlotMap } = attributesOf(id)
  // Bindings hold column ids, which mean nothing in another table. They are emptied even if the
  // same table is set again. A list without a slot map gets no such attribute.
  updateWidgetAttributes<ListViewerAttributes>(id, {
    dataSource: table!.id,
    ...(templateSlotMap && {
      templateSlotMap: Object.fromEntries(
        Object.entries(templateSlotMap).map(([name, slot]) => [
          name,
          { ...slot, dataBindings: '' },
        ]),
      ),
    }),
  })
}

/**
 * Binds a slot to the column with the given name, but stores the column's id. A missing data
 * source or column is logged, while an unknown slot ends the call silently.
 */
export function setListViewerChildWidgetBindColumn(
  id: string,
  slotName: string,
  columnName: unknown,
): void {
  if (!checkText(id, columnName, '绑定名称')) return
  const { dataSource, templateSlotMap } = attributesOf(id)
  const input = { type: 'error', widgetId: id } as const
  if (!WidgetValidator.condition(dataSource, { ...input, messageId: 'listViewerNoDataSource' })) {
    return
  }
  const slot = templateSlotMap?.[slotName]
  if (!slot) return
  // The header is keyed by column id. When two columns carry the same name, the later entry wins.
  const column = Object.entries(tableOf(dataSource)?.header ?? {})
    .filter(([, { field }]) => field === columnName)
    .pop()
  if (!column) return WidgetValidator.log({ ...input, messageId: 'gridColumnNotExists' })
  updateWidgetAttributes<ListViewerAttributes>(id, {
    templateSlotMap: { ...templateSlotMap, [slotName]: { ...slot, dataBindings: column[0] } },
  })
}

/** What a bound slot takes from its column goes into the table; all else holds for this row only. */
export function setListViewerChildWidgetAttribute(
  id: string,
  row: unknown,
  slotName: string,
  attribute: string,
  value: unknown,
): void {
  if (!checkNumber(id, row, '行数')) return
  // Only texts are tested as colours; other values pass.
  const isWrongColour =
    COLOUR_ATTRIBUTES.includes(attribute) && typeof value === 'string' && !isValidColor(value)
  if (isWrongColour) return WidgetValidator.log({ messageId: 'argNotColor', widgetId: id })
  const { dataSource, templateSlotMap } = attributesOf(id)
  if (!templateSlotMap) return
  const table = tableOf(dataSource)
  // Without a table of the work, as with a cloud table, the row number is not held against a
  // length.
  if (table && !checkRow(id, table, row)) return

  const columnId = templateSlotMap[slotName]?.dataBindings
  if (table && columnId && BOUND_ATTRIBUTES.includes(attribute)) {
    const index = row - 1
    // Row 1 of an empty table passes the check above, but there is no row to write to.
    if (!table.data[index]) return
    const cell = isPlainObject(value) ? toJsonText(value) : toText(value)
    // Builds a new array and a new row and leaves the old ones as they were. Row 2 replaces the
    // entry at index 1 alone.
    const data = table.data.map((one, at) => (at === index ? { ...one, [columnId]: cell } : one))
    // The map must hold the new table before the redraw, because the views read their rows from
    // it. The redraw does not wait for the storing.
    tableDataMap.set(table.id, { ...table, data })
    void storeTable(table.id, { isWatched: false })
    // Other lists may show the same table, so they are redrawn too.
    redrawListViewers(({ attributes }) => attributes.dataSource === table.id)
  } else {
    const key = slotKey(id, slotName)
    const rows = listViewerChildOverrides.get(key)
    // Earlier changes to other rows, and to other attributes of this row, are carried over.
    listViewerChildOverrides.set(key, {
      ...rows,
      [row]: { ...rows?.[row], [attribute]: value },
    })
    redrawListViewer(id)
  }
}

/**
 * Looks in the order in which the setter writes: first the bound cell, then the change made for
 * this row, and last the template's widget, whose value holds for rows without a change.
 */
export function getListViewerChildWidgetAttribute(
  id: string,
  row: unknown,
  slotName: string,
  attribute: string,
): unknown {
  if (!checkNumber(id, row, '行数')) return undefined
  const { dataSource, templateSlotMap } = attributesOf(id)
  if (!templateSlotMap) return undefined
  const table = tableOf(dataSource)
  if (table && !checkRow(id, table, row)) return undefined

  const slot = templateSlotMap[slotName]
  if (table && slot?.dataBindings && BOUND_ATTRIBUTES.includes(attribute)) {
    return table.data[row - 1]?.[slot.dataBindings]
  }
  const changed = listViewerChildOverrides.get(slotKey(id, slotName))?.[row]
  // Tests for the key and not the value, so that an attribute set to false or to the empty text
  // still hides the template's value.
  if (changed && hasOwn(changed, attribute)) return changed[attribute]
  return slot && getWidgetAttributes(slot.widgetId)?.[attribute]
}

const COLOUR_ATTRIBUTES = ['color', 'backgroundColor']

/** What a slot takes from the column that it is bound to. */
const BOUND_ATTRIBUTES = ['content', 'fileId', 'backgroundImgUrl']

/**
 * An unknown widget counts as one without attributes, so callers can take fields from the result
 * directly.
 */
const attributesOf = (id: string): ListViewerAttributes => getWidgetAttributes(id) ?? {}

/** Nothing for cloud tables. */
const tableOf = (source: string | number | undefined): GridRecord | undefined =>
  typeof source === 'string' ? tableDataMap.get(source) : undefined

const checkText = (id: string, value: unknown, name: string): value is string =>
  WidgetValidator.condition(typeof value === 'string', {
    type: 'error',
    messageId: 'mustToBeString',
    values: { name },
    widgetId: id,
  })

/** An empty table still shows its template: that is row 1. */
const checkRow = (id: string, { data }: GridRecord, row: number): boolean =>
  WidgetValidator.condition(row >= 1 && row <= Math.max(1, data.length), {
    type: 'error',
    messageId: 'gridRowNotExists',
    widgetId: id,
  })
