import { editorStore } from '#editor/store/editorStore.ts'
import type { ProjectScreen } from '#editor/store/records.ts'

/** Nothing while no screen is current; `selectCurrentScreen` gives the last one then. */
export function getCurrentScreen(): ProjectScreen | undefined {
  const { screens, currentScreenIndex } = editorStore.getState().project
  return currentScreenIndex < 0 ? undefined : screens.get(currentScreenIndex)
}
