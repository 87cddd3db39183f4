import { DEFAULT_PROJECT_ID } from '#work/widgetTypes.ts'

/** Works that the service keeps have ids of its own: only these may be sent to it. */
export const isSavedProjectId = (projectId: string): boolean =>
  !projectId.startsWith(DEFAULT_PROJECT_ID)
