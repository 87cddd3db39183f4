import { inTime } from '#base/timing.ts'
import { isBlobUrl } from '#base/urls.ts'
import { changeIconUrl, changeSoundUrl } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectIconFileList, selectSoundFileList } from '#editor/store/selectors.ts'
import { getImageFileList } from '#editor/store/widgets/imageFiles.ts'

import { goOnUploading } from './uploadWorkResources.ts'

const PATIENCE_MS = 5000

interface UploadedFile {
  cdnUrl: string
  source?: string
}

/**
 * An older copy may have taken the place of the storage, or an empty one, while the page was open. Then all that the page
 * has uploaded itself goes there again.
 */
export async function uploadLostFiles(): Promise<void> {
  const images = getImageFileList().filter(isUploadedHere)
  const sounds = selectSoundFileList(editorStore.getState()).toArray().filter(isUploadedHere)
  const icons = selectIconFileList(editorStore.getState()).toArray().filter(isUploadedHere)
  // An older copy lacks the newest files first.
  const newest = [...images.slice(-1), ...sounds.slice(-1), ...icons.slice(-1)]
  const answers = await Promise.all(newest.map(isStored))
  if (answers.every(Boolean)) return
  for (const image of images) image.cdnUrl = ''
  for (const { id } of sounds) dispatchEditorAction(changeSoundUrl(id, ''))
  for (const { id } of icons) dispatchEditorAction(changeIconUrl(id, ''))
  goOnUploading()
}

const isUploadedHere = ({ cdnUrl, source = '' }: UploadedFile) => cdnUrl && isBlobUrl(source)

/** A storage that doesn't answer may still have it. */
const isStored = ({ cdnUrl }: UploadedFile): Promise<boolean> =>
  inTime(fetch(cdnUrl, { method: 'HEAD', cache: 'no-store' }), PATIENCE_MS).then(
    ({ status }) => status !== 404,
    () => true,
  )
