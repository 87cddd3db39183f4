import { copyAsJson } from '#base/deepValues.ts'
import { isPlainObject } from '#base/values.ts'
import type { WorkspaceRecord } from '#editor/blocklang/workspaces/workspaceData.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { ProjectSourceTag } from '#editor/store/enumerations.ts'

import type { ProjectJson, SharedCloudData } from './savedProject.ts'
import type { SavedScreen } from './savedScreens.ts'

/** A saved file or a shared document: only the latter knows the data in the cloud. */
export type ReadProject = ProjectJson & Partial<SharedCloudData>

/**
 * A copy in which nothing is missing: older works lack what came later. Fails for what is no saved
 * project, such as another file from the disk.
 */
export function readProjectJson(json: unknown): ReadProject {
  if (!isPlainObject(json) || !isPlainObject(json.screens) || !Array.isArray(json.screenIds)) {
    throw new Error('a saved project has screens')
  }
  const given = copyAsJson(json) as unknown as Partial<ReadProject> & Pick<ReadProject, 'screens'>
  const screenIds = given.screenIds!.filter((id) => given.screens[id])
  const complete = <Value>(make: (id: string) => Value) =>
    Object.fromEntries(screenIds.map((id) => [id, make(id)]))
  return {
    title: '',
    version: 1,
    imageFileList: [],
    soundFileList: [],
    iconFileList: [],
    fontFileList: [],
    globalVariableList: [],
    globalArrayList: [],
    globalObjectList: [],
    globalWidgetIds: [],
    globalWidgets: {},
    extensionWidgetList: [],
    unsafeExtensionWidgetList: [],
    sourceTag: ProjectSourceTag.FREEDOM,
    sourceId: '',
    ...given,
    screenIds,
    screens: complete((id): SavedScreen => ({
      ...createScreenRecord(''),
      widgets: {},
      ...given.screens[id],
    })),
    tamber: complete((id): WorkspaceRecord => ({ ...emptyWorkspace(id), ...given.tamber?.[id] })),
  }
}

const emptyWorkspace = (screenId: string): WorkspaceRecord => ({
  screenId,
  workspaceJson: { blocks: {}, connections: {}, comments: {} },
  workspaceOffset: { x: 0, y: 0 },
})
