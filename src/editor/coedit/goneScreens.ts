import type { Doc } from 'ot-json1'

import type { ProjectDocument } from '#editor/project/savedProject.ts'

/** The ids of those that a later document of the same work lacks. */
export const listGoneScreens = (before: Doc | undefined, after: Doc | undefined): string[] =>
  Object.keys(partsOf(before).screens ?? {}).filter((id) => !partsOf(after).screens?.[id])

export const partsOf = (doc: Doc | undefined): Partial<ProjectDocument> =>
  (doc ?? {}) as Partial<ProjectDocument>
