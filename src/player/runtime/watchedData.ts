import { postDataWatch } from '#player/core/hostMessages.ts'
import { getStore } from '#player/core/store.ts'

/** Shows the value to whoever watches the work's data, under one of the watcher's tabs. */
export const showData = (tab: string, id: string, value: unknown): void =>
  postDataWatch(getStore().getState().currentScreenId, tab, id, value)
