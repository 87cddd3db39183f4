import { deepCopy } from '#base/deepValues.ts'
import { generateId } from '#base/ids.ts'
import { copyWorkspaceData } from '#editor/blocklang/workspaces/shownScreen.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { watchScreenVariables } from '#editor/store/dataWatch/screenVariables.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import type { ProjectScreen, VariableRecord } from '#editor/store/records.ts'
import { selectProjectScreens, selectScreenById } from '#editor/store/selectors.ts'
import { cloneScreenWidget } from '#editor/store/widgets/cloneScreenWidget.ts'
import { getUniqueScreenTitle } from '#editor/store/widgets/widgetTitles.ts'

import { addScreen } from './addScreen.ts'
import { getCurrentScreen } from './currentScreen.ts'

/** The copy comes after its source, with widgets, variables and blocks of its own. */
export function copyProjectScreen(screenId: string): void {
  const state = editorStore.getState()
  const screens = selectProjectScreens(state)
  const source = selectScreenById(state, screenId)
  if (!source || !getCurrentScreen()) return

  const widgets = copyWidgets(source.widgetIds)
  const primitives = copyVariables(source.primitiveVariables, 'VARIABLE')
  const arrays = copyVariables(source.arrayVariables, 'VARIABLE')
  const objects = copyVariables(source.objectVariables, 'OBJECT')
  const { snapshot, backgroundColor, backgroundImage, backgroundImageResizeMode } = source
  const copy: ProjectScreen = {
    ...createScreenRecord(getUniqueScreenTitle(source.title, screens)),
    widgetIds: widgets.ids,
    invisibleWidgetIds: copyWidgets(source.invisibleWidgetIds).ids,
    primitiveVariables: primitives.copies,
    arrayVariables: arrays.copies,
    objectVariables: objects.copies,
    snapshot,
    backgroundColor,
    backgroundImage,
    backgroundImageResizeMode,
  }
  const workspace = copyWorkspaceData(
    screenId,
    copy.id,
    widgets.newIds,
    primitives.newIds,
    arrays.newIds,
    objects.newIds,
  )
  addScreen(copy, screens.indexOf(source) + 1, workspace)
  watchScreenVariables(copy)
}

interface Copies {
  ids: string[]
  /** By the id of the source. */
  newIds: Record<string, string>
}

function copyWidgets(sourceIds: readonly string[]): Copies {
  const ids = [...sourceIds]
  // Copying a canvas changes the places of its actors, too.
  for (const id of sourceIds) cloneScreenWidget(id, ids)
  const pairs = sourceIds.map((id, index) => [id, ids[index]!] as const)
  // A widget that couldn't be copied would stand on two screens.
  const copied = pairs.filter(([from, to]) => from !== to)
  return { ids: copied.map(([, id]) => id), newIds: Object.fromEntries(copied) }
}

function copyVariables(variables: readonly VariableRecord[], prefix: string) {
  const copies = variables.map((variable) => ({ ...deepCopy(variable), id: generateId(prefix) }))
  const newIds = Object.fromEntries(variables.map(({ id }, index) => [id, copies[index]!.id]))
  return { copies, newIds }
}
