import { isDeepEqual } from '#base/deepValues.ts'
import { mapValues, omit } from '#base/records.ts'
import { describeProject, workspaceManager } from '#editor/editor.ts'

import { findOtherPages } from './otherPages.ts'
import {
  listUnsavedWorks,
  ownPageId,
  type Project,
  removeWork,
  type UnsavedWork,
} from './unsavedWorks.ts'

/**
 * What pages had when they ended without a word. The page of a saved work gets the changes of that work, any other page
 * the works that were never saved. Latest first.
 */
export async function findLostWorks(projectId: string | undefined): Promise<UnsavedWork[]> {
  const works = (await listUnsavedWorks()).filter((work) => work.projectId === projectId)
  if (!works.length) return works
  const otherPages = await findOtherPages()
  const lost = works.filter(({ pageId }) => pageId !== ownPageId && !otherPages.has(pageId))
  const known = lost.filter(isOpenAlready)
  await Promise.all(known.map(removeWork))
  return lost.filter((work) => !known.includes(work))
}

/** The answer to a save may have got lost, or somebody has taken back all that he had done. */
function isOpenAlready({ project, parts }: UnsavedWork): boolean {
  const screens = Object.entries(workspaceManager.getWorkspacesRecord())
  return (
    isDeepEqual(contentOf(project), contentOf(JSON.stringify(describeProject()))) &&
    screens.every(([id, { workspaceJson }]) => isDeepEqual(parts.get(id), workspaceJson))
  )
}

/** Without what a save or an upload adds. */
function contentOf(text: string): unknown[] {
  const project = JSON.parse(text) as Project
  const { imageFileList, soundFileList, iconFileList } = project
  return [
    project.title,
    mapValues(project.screens, (screen) => omit({ ...screen }, ['snapshot'])),
    [...imageFileList, ...soundFileList, ...iconFileList].map(({ id }) => id),
    [project.globalVariableList, project.globalArrayList, project.globalObjectList],
    project.globalWidgets,
  ]
}
