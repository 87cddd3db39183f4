/*
 * Makes titles unique among screens, or among widgets of one type. For a widget, makeWidgetTitle
 * cleans and shortens the text, gathers the ids to compare with, and leaves the rest to
 * getUniqueWidgetTitle.
 */
import { NAME_FORBIDDEN_CHARS_PATTERN, truncateByDisplayWidth } from '#base/names.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { getUniqueName } from '#work/uniqueNames.ts'

import { editorStore } from '../editorStore.ts'
import { selectCurrentScreen, selectGlobalWidgetIds } from '../selectors.ts'

const MAX_DISPLAY_WIDTH = 40

export const getUniqueScreenTitle = (title: string, screens: Iterable<{ title: string }>): string =>
  getUniqueName(
    title,
    Array.from(screens, (screen) => screen.title),
  )

/** Among those of the widgets that have the type. */
export function getUniqueWidgetTitle(type: string, ids: readonly string[], title: string): string {
  // Ids without a widget are passed over.
  const widgets = ids.flatMap((id) => getWidgetById(id) ?? []).filter((one) => one.type === type)
  return getUniqueName(
    title,
    widgets.map((widget) => widget.title || widget.contentTitle || ''),
  )
}

/** What a widget is called that its author names so, on the current screen. */
export function makeWidgetTitle(widgetId: string, type: string, text: string): string {
  const title = text.replace(NAME_FORBIDDEN_CHARS_PATTERN, '').trim()
  const state = editorStore.getState()
  const { widgetIds = [], invisibleWidgetIds = [] } = selectCurrentScreen(state) ?? {}
  // Global widgets count too, beside both lists of the current screen.
  const others = [...widgetIds, ...invisibleWidgetIds, ...selectGlobalWidgetIds(state)]
  // The widget's own id is left out, or its present title would count as taken. Shortening comes
  // before the search for a free name, whose result isn't cut again.
  return getUniqueWidgetTitle(
    type,
    others.filter((id) => id !== widgetId),
    truncateByDisplayWidth(title, MAX_DISPLAY_WIDTH),
  )
}
