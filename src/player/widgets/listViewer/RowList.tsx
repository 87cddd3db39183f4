/*
 * Draws the rows of a list in groups of ten inside one scrolling element. The slots of the
 * template are resolved to their widgets once per drawing, and that result is shared by the rows.
 * A group calls back for its rows when it wants them in the page, and only then are the slots
 * joined with the row's cells and with what the program changed for that row.
 */
import { useRef } from 'react'

import { toCssColor } from '#base/colours.ts'
import { listViewerChildOverrides } from '#player/core/runtimeDataMaps.ts'
import { getParentWidgetRecord, getWidgetRecord } from '#player/runtime/widgetAccess.ts'
import type { WidgetRecord } from '#work/records.ts'

import { placeOf, widgetElement } from '../shared/widgetElement.ts'
import { ListRow } from './ListRow.tsx'
import {
  LIST_VIEWER_MAX_HEIGHT,
  LIST_VIEWER_MAX_WIDTH,
  LIST_VIEWER_MIN_HEIGHT,
  LIST_VIEWER_MIN_WIDTH,
  slotKey,
  type ListViewerAttributes,
} from './listViewerModel.ts'
import type { SlotContent } from './listViewerSlot.tsx'
import { reportListPress } from './reportListPress.ts'
import { RowGroup } from './RowGroup.tsx'

import './listViewer.css'

/** Cells by the ids of their columns. */
export type RowCells = Record<string, unknown>

interface Props {
  widget: WidgetRecord
  /** Nothing in place of a row shows the template itself. */
  rows: (RowCells | undefined)[]
  backgroundColor?: string
}

/**
 * Also sets how much is there at once: groups that start below 20 count as being at the top, so
 * the first two groups draw their rows without waiting for the observer.
 */
const GROUP_SIZE = 10

/** A list of any length: only the rows near those on the display are in the page. */
export function RowList({ widget, rows, backgroundColor }: Props) {
  const { id, type } = widget
  const { templateType, templateRenderType, disabled } = widget.attributes as ListViewerAttributes
  // The groups measure their distance from the display against this element. React fills the ref
  // before their effects run.
  const scroller = useRef<HTMLDivElement>(null)
  // Looked up here and not per row, so a missing widget is logged once per drawing however long
  // the list is.
  const slots = shownSlots(widget)
  const list = {
    id,
    type,
    template: templateType,
    isTiled: templateRenderType === 'tiled',
    isDisabled: Boolean(disabled),
  }
  // The index counts from 0 over the whole list, not within the group. For the template it is left
  // out, which keeps the widget's own id in the slot.
  const renderRow = (row: RowCells | undefined, index: number) => (
    <ListRow
      key={index}
      list={list}
      slots={fillSlots(id, slots, row, index)}
      index={row && index}
    />
  )
  return (
    <div
      {...widgetElement(widget, 'list-viewer')}
      data-min-width={LIST_VIEWER_MIN_WIDTH}
      data-max-width={LIST_VIEWER_MAX_WIDTH}
      data-min-height={LIST_VIEWER_MIN_HEIGHT}
      data-max-height={LIST_VIEWER_MAX_HEIGHT}
      style={{
        ...placeOf(widget),
        backgroundColor: toCssColor(backgroundColor),
        filter: disabled ? 'saturate(0)' : undefined,
      }}
      ref={scroller}
      onClick={() => {
        // The empty text stands for a press that belongs to no row. A disabled list reports
        // nothing.
        if (!disabled) reportListPress(id, type, '')
      }}
    >
      {groupStarts(rows.length).map((start) => (
        <RowGroup
          key={start}
          scroller={scroller}
          isAtTop={start < 2 * GROUP_SIZE}
          render={() =>
            rows
              .slice(start, start + GROUP_SIZE)
              .map((row, position) => renderRow(row, start + position))
          }
        />
      ))}
    </div>
  )
}

/**
 * With 23 rows the starts are 0, 10 and 20, and the last group gets the 3 rows that are left. No
 * rows give no groups.
 */
const groupStarts = (rowCount: number) =>
  Array.from({ length: Math.ceil(rowCount / GROUP_SIZE) }, (_, group) => group * GROUP_SIZE)

interface ShownSlot {
  name: string
  widget?: WidgetRecord
  columnId: string
}

function shownSlots({ attributes }: WidgetRecord): ShownSlot[] {
  const { templateSlotMap = {} } = attributes as ListViewerAttributes
  // Only slots whose widget is hidden drop out. One whose widget was not found stays in the list
  // without a widget, and fillSlots then gives it no content.
  return Object.entries(templateSlotMap)
    .map(([name, { widgetId, dataBindings }]) => ({
      name,
      widget: findSlotWidget(widgetId),
      columnId: dataBindings,
    }))
    .filter(({ widget }) => widget?.visible !== false)
}

/** Leaves out a widget that belongs to no list: it would be drawn as if it stood on the screen. */
function findSlotWidget(id: string): WidgetRecord | undefined {
  const widget = getWidgetRecord(id)
  if (widget && getParentWidgetRecord(id)) return widget
  console.error(widget ? 'getParentWidget error' : 'getWidget error', id)
  return undefined
}

/**
 * Changes are kept by row numbers from 1, hence index + 1: the first row, and the template of an
 * empty list, take those of row 1. The cell is wrapped in an object so that a bound column with an
 * empty value differs from a slot without a column.
 */
const fillSlots = (
  listId: string,
  slots: ShownSlot[],
  row: RowCells | undefined,
  index: number,
): Record<string, SlotContent | undefined> =>
  Object.fromEntries(
    slots.map(({ name, widget, columnId }) => [
      name,
      widget && {
        widget,
        overrides: listViewerChildOverrides.get(slotKey(listId, name))?.[index + 1],
        cell: row && columnId ? { value: row[columnId] } : undefined,
      },
    ]),
  )
