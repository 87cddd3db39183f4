// Pictures, sounds and icons that somebody brings lie in the page alone until they are uploaded.
import { fetchFile } from '#base/files.ts'
import { settleAll } from '#base/settleAll.ts'
import { isBlobUrl, isDataUrl } from '#base/urls.ts'
import { getImageFileById, setImageFileUrl } from '#editor/store/widgets/imageFiles.ts'
import type { IconFileRecord, ImageFileRecord, SoundFileRecord } from '#work/records.ts'

import { uploadMedia, type UploadKind } from './uploadFile.ts'

interface ResourceFile {
  id: string
  cdnUrl: string
  source?: string
}

type OnUploaded<File> = (file: File) => void

/** Has no address yet that anybody else could use. */
export const isOnlyLocal = ({ cdnUrl, source }: ResourceFile): boolean =>
  !cdnUrl && Boolean(source) && (isDataUrl(source!) || isBlobUrl(source!))

export const uploadImageRecord = (
  image: ImageFileRecord,
  onUploaded?: OnUploaded<ImageFileRecord>,
): Promise<void> =>
  upload(image, image.id, 'IMAGE', (uploaded) => {
    // Meanwhile the picture may be gone, and another one have its name.
    const listed = getImageFileById(image.id)
    if (listed?.source === image.source) listed!.cdnUrl = image.cdnUrl
    const { groupId, groupImageIndex } = image
    if (groupId && groupImageIndex !== undefined) {
      setImageFileUrl(groupId, groupImageIndex, image.cdnUrl)
    }
    onUploaded?.(uploaded)
  })

export const uploadSoundRecord = (
  sound: SoundFileRecord,
  onUploaded?: OnUploaded<SoundFileRecord>,
): Promise<void> => upload(sound, sound.name, 'SOUND', onUploaded)

export const uploadIconRecord = (
  icon: IconFileRecord,
  onUploaded?: OnUploaded<IconFileRecord>,
): Promise<void> => upload(icon, icon.id, 'IMAGE', onUploaded)

export const uploadImageRecords = uploadAll(uploadImageRecord)
export const uploadSoundRecords = uploadAll(uploadSoundRecord)
export const uploadIconRecords = uploadAll(uploadIconRecord)

/** Ends with the last upload. When one fails, the others go on all the same. */
function uploadAll<File>(uploadOne: (file: File, onUploaded?: OnUploaded<File>) => Promise<void>) {
  return async (files: Iterable<File>, onUploaded?: OnUploaded<File>): Promise<void> => {
    const uploads = Array.from(files, (file) => uploadOne(file, onUploaded))
    await settleAll(uploads)
  }
}

/** Changes the record in place. */
async function upload<File extends ResourceFile>(
  file: File,
  name: string,
  kind: UploadKind,
  onUploaded?: OnUploaded<File>,
): Promise<void> {
  if (!isOnlyLocal(file)) return
  const cdnUrl = await uploadSource(file.source!, name, kind)
  // Whoever asked first has done the rest.
  if (!cdnUrl || file.cdnUrl) return
  file.cdnUrl = cdnUrl
  onUploaded?.(file)
}

const running = new Map<string, Promise<string | undefined>>()

/** Who asks during an upload waits for that one: two imports in a row both bring all that is missing. */
function uploadSource(source: string, name: string, kind: UploadKind): Promise<string | undefined> {
  const known = running.get(source)
  if (known) return known
  const started = readAndUpload(source, name, kind).finally(() => running.delete(source))
  running.set(source, started)
  return started
}

async function readAndUpload(source: string, name: string, kind: UploadKind) {
  const file = await readSource(source, name)
  return file && uploadMedia(file, kind)
}

/** Nothing for broken data: it must not keep the others from being imported. */
function readSource(source: string, name: string): Promise<File | undefined> {
  const file = fetchFile(source, name)
  return isDataUrl(source) ? file.catch(() => undefined) : file
}
