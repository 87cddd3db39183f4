import { runtimeLog } from '#player/core/runtimeLog.ts'

import { emitListViewerPress } from './listViewerOperations.ts'

/** Tells program and log of a press on a row (from 1), or with the empty text beside the rows. */
export function reportListPress(listViewerId: string, widgetType: string, row: number | ''): void {
  emitListViewerPress(listViewerId, row)
  runtimeLog.playerWidgetLog({
    widgetId: listViewerId,
    widgetType,
    message: row === '' ? 'onWidgetPress' : 'onListViewerIndexPress',
    values: { index: row },
  })
}
