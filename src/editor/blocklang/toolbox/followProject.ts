import { editorStore, type EditorState } from '#editor/store/editorStore.ts'
import { selectCurrentScreen } from '#editor/store/selectors.ts'
import { getAllComponents } from '#work/componentRegistry.ts'

import { toolboxManager } from './toolboxManager.ts'

interface Rows {
  /** They are made anew when one of these is another one. */
  dependOn: (state: EditorState) => unknown[]
  update: (state: EditorState) => void
}

const allRows: Rows[] = [
  {
    dependOn(state) {
      const { id, widgetIds, invisibleWidgetIds } = selectCurrentScreen(state) ?? {}
      return [id, widgetIds, invisibleWidgetIds]
    },
    update: (state) => toolboxManager.update(selectCurrentScreen(state)),
  },
  {
    dependOn: ({ project }) => [project.globalWidgetIds],
    update: ({ project }) => toolboxManager.updateGlobalWidget(project.globalWidgetIds),
  },
  {
    dependOn: ({ common }) => [common.extensionListUpdateAt],
    update() {
      const components = getAllComponents().filter(({ hasAnyWidget }) => hasAnyWidget)
      toolboxManager.updateAnyWidget(components.map(({ type }) => type))
    },
  },
  {
    dependOn: ({ project }) => [project.selectedWidgetId],
    update: ({ project }) =>
      toolboxManager.changeSelectWidgetCategoryStyle(project.selectedWidgetId),
  },
]

/** From now on the toolbox has a row for each widget that the screen on show can use. */
export function followProject(): void {
  const last = new Map<Rows, unknown[]>()
  const update = () => {
    const state = editorStore.getState()
    for (const rows of allRows) {
      const parts = rows.dependOn(state)
      const before = last.get(rows)
      if (before && parts.every((part, index) => part === before[index])) continue
      last.set(rows, parts)
      rows.update(state)
    }
  }
  let isWaiting = false
  update()
  editorStore.subscribe(() => {
    if (isWaiting) return
    isWaiting = true
    // A task changes the project in many steps: once, when it is done, is enough.
    queueMicrotask(() => {
      isWaiting = false
      update()
    })
  })
}
