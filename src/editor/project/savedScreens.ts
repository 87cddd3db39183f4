import { copyAsJson } from '#base/deepValues.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { withoutEmptyError } from './withoutEmptyError.ts'

type Widgets = Record<string, WidgetRecord>

/** A screen with its widgets, those inside others included. */
export interface SavedScreen extends ProjectScreen {
  widgets: Widgets
}

type SavedScreens = Readonly<Record<string, SavedScreen>>

/** The widgets are the editor's own records: copy them before you change anything. */
export const serializeScreen = (screen: ProjectScreen): SavedScreen => ({
  ...copyAsJson(screen),
  widgets: pickWidgets([...screen.widgetIds, ...screen.invisibleWidgetIds]),
})

/** Ids without a widget are left out. */
export const pickWidgets = (ids: readonly string[]): Widgets =>
  Object.fromEntries(
    ids.flatMap((id) => {
      const widget = getWidgetById(id)
      return widget ? [[id, withoutEmptyError(widget)]] : []
    }),
  )

export const collectScreenWidgets = (screens: SavedScreens): Widgets =>
  Object.assign({}, ...Object.values(screens).map(({ widgets }) => widgets)) as Widgets

export function deserializeScreen(saved: SavedScreen): ProjectScreen {
  const { widgets: _, ...screen } = copyAsJson(saved)
  return { ...screen, invisibleWidgetIds: screen.invisibleWidgetIds ?? [] }
}

export const deserializeScreens = (
  screens: SavedScreens,
  screenIds: readonly string[],
): ProjectScreen[] => screenIds.map((id) => deserializeScreen(screens[id]!))
