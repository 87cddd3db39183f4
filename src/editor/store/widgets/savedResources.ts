// What a saved work holds of its pictures, sounds and icons: the address of what is uploaded, and of the
// rest the data itself.
import { copyAsJson } from '#base/deepValues.ts'
import { dataUrlToObjectUrl, fetchAsDataUrl } from '#base/files.ts'
import { isBlobUrl, isDataUrl } from '#base/urls.ts'
import { editorImageFileList } from '#work/editorWidgetMap.ts'
import type { IconFileRecord, ImageFileRecord, SoundFileRecord } from '#work/records.ts'

import { editorStore } from '../editorStore.ts'
import { selectIconFileList, selectSoundFileList } from '../selectors.ts'

export const serializeImageFileList = (): Promise<ImageFileRecord[]> =>
  serialize(editorImageFileList)
export const serializeSoundFileList = (): Promise<SoundFileRecord[]> =>
  serialize(selectSoundFileList(editorStore.getState()))
export const serializeIconFileList = (): Promise<IconFileRecord[]> =>
  serialize(selectIconFileList(editorStore.getState()))

/** The address of an uploaded file's data on this page, if the page still has them. */
export const findLocalSource = (cdnUrl: string): string | undefined =>
  listResourceFiles().find((file) => file.cdnUrl === cdnUrl)?.source

/** The name by which people know the file. */
export const nameFile = (file: ImageFileRecord | SoundFileRecord | IconFileRecord): string =>
  'name' in file ? file.name : file.id

interface ResourceFile {
  cdnUrl: string
  source?: string
}

/** The pictures, sounds and icons of the open work. */
export function listResourceFiles(): ResourceFile[] {
  const state = editorStore.getState()
  return [...editorImageFileList, ...selectSoundFileList(state), ...selectIconFileList(state)]
}

const serialize = <File extends ResourceFile>(files: Iterable<File>): Promise<File[]> =>
  Promise.all(Array.from(files, toSavedFile))

async function toSavedFile<File extends ResourceFile>(file: File): Promise<File> {
  const saved = copyAsJson(file)
  if (file.cdnUrl) delete saved.source
  else if (file.source && isBlobUrl(file.source)) {
    try {
      saved.source = await fetchAsDataUrl(file.source)
    } catch (error) {
      // The file has gone from the disk since. All the rest of the work must still be saved.
      console.error(error)
    }
  }
  return saved
}

/** Data in its source is kept as a file from now on. Data in another form than Base64 stays as it is. */
export const readSavedFile = <File extends ResourceFile>(file: File): File =>
  file.source && isDataUrl(file.source)
    ? { ...file, source: dataUrlToObjectUrl(file.source) || file.source }
    : file
