// Remembers on the device which data a user follows in a work.
import { readStoredText, removeStoredText, writeStoredText } from '#base/storage.ts'

import { updateDataWatchVariableProperty } from '../actions/creators.ts'
import { dispatchEditorAction, editorStore } from '../editorStore.ts'
import type { DataWatchEntry, VariableRecord } from '../records.ts'
import { selectScreenById, selectUserInfo } from '../selectors.ts'
import { DATA_WIDGET_TYPES } from './initDataWatch.ts'

/**
 * What is stored leaves out the values; they come from the project again.
 */
type CachedEntry = Pick<DataWatchEntry, 'id' | 'name' | 'screenId' | 'isWatching' | 'type'>

/**
 * Each user has a separate record for each work, and all who are not signed in share 'guest': work
 * 42 gives DATA_WATCH_VARIABLE_LIST_guest_42. The key follows the current state, so save before
 * the user or project changes.
 */
export function dataWatchCacheKey(): string {
  const state = editorStore.getState()
  const userId = selectUserInfo(state)?.id ?? 'guest'
  return `DATA_WATCH_VARIABLE_LIST_${userId}_${state.project.id}`
}

export function cacheDataWatchList(): void {
  const entries = editorStore
    .getState()
    .dataWatch.variableList.map(({ id, name, screenId, isWatching, type }): CachedEntry => ({
      id,
      name,
      screenId,
      isWatching,
      type,
    }))
  // The immutable list is written as a plain JSON array. A failed write is only logged, as losing
  // the marks harms no work.
  if (!writeStoredText(dataWatchCacheKey(), JSON.stringify(entries))) {
    console.error('cache data watch failed')
  }
}

/**
 * Gives an empty list when nothing is stored, when the text isn't JSON or when it holds something
 * other than an array. The entries themselves are not checked.
 */
export function readDataWatchCache(): CachedEntry[] {
  const text = readStoredText(dataWatchCacheKey())
  try {
    const entries: unknown = JSON.parse(text ?? '[]')
    return Array.isArray(entries) ? (entries as CachedEntry[]) : []
  } catch (error) {
    console.error(error)
    return []
  }
}

export const removeDataWatchCache = (): void => removeStoredText(dataWatchCacheKey())

/** Ends at the first followed entry whose screen is gone. */
export function restoreWatchedEntries(cached: readonly CachedEntry[]): void {
  const watched = cached.filter(({ isWatching }) => isWatching)
  // With followed entries in the scopes GLOBAL, s1, s2 and s3, and s2 gone, end is 2: the first
  // two are restored and s3 is left out, though it exists. With no screen missing it is -1 and all
  // are taken.
  const end = watched.findIndex(({ screenId }) => !isKnownScope(screenId))
  for (const entry of watched.slice(0, end < 0 ? watched.length : end)) {
    // Unlike a missing screen, a missing variable or widget is passed over and the rest goes on.
    if (!isInProject(entry)) continue
    // The entry must be in the list already, so the list has to be filled before this runs. Both
    // properties are set because changing one doesn't carry the other along.
    dispatchEditorAction(updateDataWatchVariableProperty(entry.id, 'isWatching', true))
    dispatchEditorAction(updateDataWatchVariableProperty(entry.id, 'selected', true))
  }
}

const isKnownScope = (screenId: string) =>
  screenId === 'GLOBAL' || Boolean(selectScreenById(editorStore.getState(), screenId))

/**
 * Looks the entry up by type and scope, so an id that now belongs to another type or screen
 * doesn't count. Data widgets are known only as global ones, and a type without a list gives
 * false.
 */
function isInProject({ id, type, screenId }: CachedEntry): boolean {
  const state = editorStore.getState()
  const { project } = state
  if (DATA_WIDGET_TYPES.includes(type))
    return screenId === 'GLOBAL' && project.globalWidgetIds.includes(id)
  const screen = selectScreenById(state, screenId)
  const lists: Record<string, readonly VariableRecord[] | undefined> = screen
    ? {
        PRIMITIVE: screen.primitiveVariables,
        LIST: screen.arrayVariables,
        DICT: screen.objectVariables,
      }
    : {
        PRIMITIVE: project.globalVariableList,
        LIST: project.globalArrayList,
        DICT: project.globalObjectList,
      }
  return lists[type]?.some((variable) => variable.id === id) ?? false
}
