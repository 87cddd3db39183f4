import { useEffect } from 'react'

import {
  getAllComponents,
  selectCurrentScreen,
  selectGlobalWidgetIds,
  toolboxManager,
} from '#editor/editor.ts'

import { useEditor } from '../useEditor.ts'

/** Keeps the rows of the toolbox in step with the project, and with what is chosen on its screen. */
export function useToolbox(): void {
  const screen = useEditor(selectCurrentScreen)
  const globalWidgetIds = useEditor(selectGlobalWidgetIds)
  const importedAt = useEditor(({ common }) => common.extensionListUpdateAt)
  const chosenId = useEditor(({ project }) => project.selectedWidgetId)
  useEffect(() => toolboxManager.update(screen), [screen])
  useEffect(() => toolboxManager.updateGlobalWidget(globalWidgetIds), [globalWidgetIds])
  useEffect(() => {
    const components = getAllComponents().filter(({ hasAnyWidget }) => hasAnyWidget)
    toolboxManager.updateAnyWidget(components.map(({ type }) => type))
  }, [importedAt])
  useEffect(() => toolboxManager.changeSelectWidgetCategoryStyle(chosenId), [screen, chosenId])
}
