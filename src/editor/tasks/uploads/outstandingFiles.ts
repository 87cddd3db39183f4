// Pictures, sounds and icons lie on the device of whoever brings them until they are uploaded. This knows which
// ones of the open work have no address yet.
import { isHttpUrl } from '#base/urls.ts'
import { isOnlyHere } from '#editor/coedit/areas/resources.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { changeIconUrl, changeSoundUrl } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectIconFileList, selectSoundFileList } from '#editor/store/selectors.ts'
import { getImageFileList, setImageFileUrl } from '#editor/store/widgets/imageFiles.ts'
import { nameFile } from '#editor/store/widgets/savedResources.ts'
import type { IconFileRecord, ImageFileRecord, SoundFileRecord } from '#work/records.ts'

import type { UploadKind } from './uploadFile.ts'

export interface OutstandingFile {
  file: ImageFileRecord | SoundFileRecord | IconFileRecord
  kind: UploadKind
  /** The uploaded file gets its extension. */
  name: string
  setAddress: (cdnUrl: string) => void
}

export const listOutstandingFiles = (): OutstandingFile[] => [
  ...listOutstandingImages(),
  ...listOutstandingSounds(),
  ...listOutstandingIcons(),
]

/** The names of files that wait for their upload on the devices of friends. */
export const nameFilesOfOthers = (): string[] =>
  listOutstandingFiles().flatMap(({ file }) => (isOnlyHere(file) ? [] : nameFile(file)))

const hasNoAddress = ({ cdnUrl, source = '' }: OutstandingFile['file']) =>
  !cdnUrl && !isHttpUrl(source)

export function listOutstandingImages(): OutstandingFile[] {
  const images = getImageFileList()
  const groupIds = new Set(images.map(({ groupId }) => groupId))
  // A group's own record has no file.
  const isGroup = ({ id, source, urls }: ImageFileRecord) =>
    !source && (Boolean(urls) || groupIds.has(id))
  return images
    .filter((image) => hasNoAddress(image) && !isGroup(image))
    .map((file) => ({
      file,
      kind: 'IMAGE',
      name: file.id,
      setAddress(cdnUrl) {
        const { id, groupId, groupImageIndex } = Object.assign(file, { cdnUrl })
        if (groupId && groupImageIndex !== undefined) {
          setImageFileUrl(groupId, groupImageIndex, cdnUrl)
        }
        oTHelper.imageFileList?.clientOp.replaceImageFileCdnUrl(id, cdnUrl)
      },
    }))
}

export const listOutstandingSounds = (): OutstandingFile[] =>
  selectSoundFileList(editorStore.getState())
    .toArray()
    .filter(hasNoAddress)
    .map((file) => ({
      file,
      kind: 'SOUND',
      name: file.name,
      setAddress(cdnUrl) {
        dispatchEditorAction(changeSoundUrl(file.id, cdnUrl))
        oTHelper.soundFileList?.clientOp.replaceSoundFileCdnUrl(file.id, cdnUrl)
      },
    }))

export const listOutstandingIcons = (): OutstandingFile[] =>
  selectIconFileList(editorStore.getState())
    .toArray()
    .filter(hasNoAddress)
    .map((file) => ({
      file,
      kind: 'IMAGE',
      name: file.id,
      setAddress(cdnUrl) {
        dispatchEditorAction(changeIconUrl(file.id, cdnUrl))
        oTHelper.iconFileList?.clientOp.replaceIconFileCdnUrl(file.id, cdnUrl)
      },
    }))
