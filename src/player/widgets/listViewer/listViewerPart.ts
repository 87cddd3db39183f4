/*
 * Once called, ties the two list viewer types to the views that draw them.
 */
import { addWidgetView } from '../widgetViews.ts'
import { ListViewerView, NewListViewerView } from './ListViewerView.tsx'

export function startListViewerPart(): void {
  addWidgetView('LIST_VIEWER_WIDGET', ListViewerView)
  addWidgetView('NEW_LIST_VIEWER_WIDGET', NewListViewerView)
}
