import { createObjectUrl } from '#base/files.ts'
import { mapValues } from '#base/records.ts'
import { isBlobUrl } from '#base/urls.ts'
import { dispatchAndWait, dispatchEditorAction, forgetOwnFiles } from '#editor/editor.ts'

import { readFriend } from '../user.ts'
import { keep } from './keepUnsavedWork.ts'
import { type KeptFile, type Project, removeWork, type UnsavedWork } from './unsavedWorks.ts'

/** As it was when its page ended: the saved file stays as it is until one saves. */
export async function openUnsavedWork(work: UnsavedWork, isCopy: boolean): Promise<void> {
  const { projectId, kzbUrl } = work
  const json = readProject(work)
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
  // What had no room beside it.
  await keep()
}

function readProject({ project, parts }: UnsavedWork) {
  const json = JSON.parse(project) as Project
  const withData = <File extends { source?: string }>(files: readonly File[]) =>
    files.map((file) => {
      const { source = '' } = file
      const kept = parts.get(source) as KeptFile | undefined
      if (!kept) return isBlobUrl(source) ? { ...file, source: '' } : file
      return { ...file, source: createObjectUrl(new Blob([kept.data], { type: kept.type })) }
    })
  return {
    ...json,
    tamber: mapValues(json.tamber, (view, screenId) => ({
      ...view,
      workspaceJson: parts.get(screenId),
    })),
    imageFileList: withData(json.imageFileList),
    soundFileList: withData(json.soundFileList),
    iconFileList: withData(json.iconFileList),
  }
}
