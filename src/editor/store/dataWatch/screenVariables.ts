/*
 * Adds or removes the data watch entries of one screen, for when a screen comes or goes while the
 * project is open. Both ways list the entries from the screen's record, so the record passed for
 * removal must still hold its variables.
 */
import { addDataWatchVariable, deleteDataWatchVariable } from '../actions/creators.ts'
import { dispatchEditorAction } from '../editorStore.ts'
import type { DataWatchEntry, ProjectScreen } from '../records.ts'
import { createDataWatchEntry } from './dataWatch.ts'

/** The data watch offers the new screen's variables. */
export function watchScreenVariables(screen: ProjectScreen): void {
  for (const entry of listEntries(screen)) dispatchEditorAction(addDataWatchVariable(entry))
}

export function unwatchScreenVariables(screen: ProjectScreen): void {
  for (const { id } of listEntries(screen)) dispatchEditorAction(deleteDataWatchVariable(id))
}

/**
 * The keys become the entries' types, so they must match those the reducer resets by.
 */
const listEntries = (screen: ProjectScreen): DataWatchEntry[] =>
  Object.entries({
    PRIMITIVE: screen.primitiveVariables,
    LIST: screen.arrayVariables,
    DICT: screen.objectVariables,
  }).flatMap(([type, variables]) =>
    variables.map((variable) =>
      createDataWatchEntry(type, variable, { isWatching: false, screenId: screen.id }),
    ),
  )
