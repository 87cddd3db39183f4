import { useEffect } from 'react'

import {
  formatIntlMessage,
  getAllComponents,
  selectCurrentScreen,
  toolboxManager,
} from '#editor/editor.ts'

import { useEditor } from '../useEditor.ts'

/** Keeps the rows of the toolbox in step with the project, and with what is chosen on its screen. */
export function useToolbox(): void {
  const screen = useEditor(selectCurrentScreen)
  const importedAt = useEditor(({ common }) => common.extensionListUpdateAt)
  const chosenId = useEditor(({ project }) => project.selectedWidgetId)
  const isDrawerOpen = useEditor(({ block }) => block.flyoutVisible)
  useEffect(() => {
    const components = getAllComponents().filter(({ hasAnyWidget }) => hasAnyWidget)
    toolboxManager.updateAnyWidget(components.map(({ type }) => type))
    // Without this the rows would bear the ids of the types.
    for (const { type, previewAreaWidgetTitle: title } of components) {
      toolboxManager.updateToolBoxWidgetTitle(`ANY_${type}`, formatIntlMessage(title))
    }
  }, [importedAt])
  // A row that has been open has lost its mark.
  useEffect(
    () => toolboxManager.changeSelectWidgetCategoryStyle(chosenId),
    [screen, chosenId, isDrawerOpen],
  )
  useEffect(showMarkedRow, [chosenId])
}

/** Some widgets have their blocks in a group that is folded, or far below. */
function showMarkedRow(): void {
  const name = document.querySelector('.toviWidgetSelected')?.id ?? ''
  const row = toolboxManager.getToolbox()?.find_node_by_name(name)
  row?.get_tree()?.set_expanded(true)
  row?.get_element().scrollIntoView({ block: 'nearest' })
}
