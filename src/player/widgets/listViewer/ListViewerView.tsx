import { useMemo } from 'react'

import { cloudTableRowsCache, tableDataMap } from '#player/core/runtimeDataMaps.ts'
import type { WidgetRecord } from '#work/records.ts'

import type { ListViewerAttributes } from './listViewerModel.ts'
import { RowList, type RowCells } from './RowList.tsx'

// The rows are those of the record's last change: programs change tables without telling older lists.

/** The list viewer of older works: it shows tables of the work alone. */
export function ListViewerView({ widget }: { widget: WidgetRecord }) {
  const rows = useMemo(() => rowsOf(widget), [widget])
  const { backgroundColor } = widget.attributes as ListViewerAttributes
  return <RowList widget={widget} rows={rows} backgroundColor={backgroundColor} />
}

/** Its rows may come from the cloud, and without rows it shows its template once. */
export function NewListViewerView({ widget }: { widget: WidgetRecord }) {
  const rows = useMemo(() => {
    const found = rowsOf(widget)
    return found.length ? found : [undefined]
  }, [widget])
  const { backgroundColor, disabled } = widget.attributes as ListViewerAttributes
  return (
    <RowList widget={widget} rows={rows} backgroundColor={disabled ? '#CCC' : backgroundColor} />
  )
}

function rowsOf({ type, attributes }: WidgetRecord): RowCells[] {
  const { dataSource } = attributes as ListViewerAttributes
  if (typeof dataSource === 'string') return tableDataMap.get(dataSource)?.data ?? []
  const isCloudTable = type === 'NEW_LIST_VIEWER_WIDGET' && dataSource !== undefined
  return (isCloudTable && cloudTableRowsCache.get(dataSource)) || []
}
