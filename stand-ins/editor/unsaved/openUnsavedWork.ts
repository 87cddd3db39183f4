import { createObjectUrl } from '#base/files.ts'
import { mapValues } from '#base/records.ts'
import { isBlobUrl } from '#base/urls.ts'
import { dispatchAndWait, dispatchEditorAction, forgetOwnFiles } from '#editor/editor.ts'

import { readFriend } from '../user.ts'
import { keep } from './keepUnsavedWork.ts'
import { type Project, removeWork, type UnsavedWork } from './unsavedWorks.ts'

/** As it was when its page ended: the saved file stays as it is until one saves. */
export async function openUnsavedWork(work: UnsavedWork, isCopy: boolean): Promise<void> {
  const { projectId, kzbUrl } = work
  const json = await readProject(work)
  const { sourceTag, sourceId } = json
  const saved = { projectId, kzbUrl, jsonFrom: 'MY_WORK', isAuthor: !readFriend() } as const
  // The page has opened the saved work: that may be a newer version, which the next save has to spare.
  if (projectId) forgetOwnFiles(projectId)
  await dispatchAndWait({
    type: 'ASYNC_CREATE_PROJECT',
    payload: {
      json: isCopy ? { ...json, title: `${json.title}-副本` } : json,
      ...(projectId && !isCopy ? saved : { sourceTag, sourceId }),
    },
  })
  dispatchEditorAction({ type: 'SET_PROJECT_MODIFIED', payload: true })
  await keep()
  await removeWork(work)
}

async function readProject({ project, parts }: UnsavedWork) {
  const json = JSON.parse(project) as Project
  const withData = <File extends { source?: string }>(files: readonly File[]) =>
    Promise.all(
      files.map(async (file) => {
        const { source = '' } = file
        const data = parts.get(source)
        if (!(data instanceof Blob)) return isBlobUrl(source) ? { ...file, source: '' } : file
        // In memory, since the browser's file goes.
        const copy = new Blob([await data.arrayBuffer()], { type: data.type })
        return { ...file, source: createObjectUrl(copy) }
      }),
    )
  return {
    ...json,
    tamber: mapValues(json.tamber, (view, screenId) => ({
      ...view,
      workspaceJson: parts.get(screenId),
    })),
    imageFileList: await withData(json.imageFileList),
    soundFileList: await withData(json.soundFileList),
    iconFileList: await withData(json.iconFileList),
  }
}
