import { useEffect } from 'react'

import { selectCurrentScreen, selectGlobalWidgetIds, toolboxManager } from '#editor/editor.ts'

import { useEditor } from './useEditor.ts'

/** Keeps the rows of the toolbox in step with the screen on show, and with what is chosen there. */
export function useToolbox(): void {
  const screen = useEditor(selectCurrentScreen)
  const globalWidgetIds = useEditor(selectGlobalWidgetIds)
  const chosenId = useEditor(({ project }) => project.selectedWidgetId)
  useEffect(() => {
    // Newcomers look for their button's blocks, and wouldn't unfold anything.
    toolboxManager.getToolbox()?.find_node_by_name('toolbox-widget')?.set_expanded(true)
  }, [])
  useEffect(() => {
    toolboxManager.update(screen)
    toolboxManager.updateGlobalWidget(globalWidgetIds)
    toolboxManager.changeSelectWidgetCategoryStyle(chosenId)
  }, [screen, globalWidgetIds, chosenId])
}
