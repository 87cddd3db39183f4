// The pictures, sounds and icons of the open work, and what one does to them.
import {
  dispatchAndWait,
  dispatchEditorAction,
  editorImageFileList,
  editorStore,
  selectIconFileList,
  selectSoundFileList,
} from '#editor/editor.ts'

export interface LibraryFile {
  id: string
  /** With its extension. */
  fileName: string
  /** Missing while the file is on its way up from a friend's device. */
  address: string | undefined
}

export interface LibraryKind {
  accept: string
  /** Message ids. */
  label: string
  empty: string
  removing: string
  removingTips: string
  list: () => LibraryFile[]
  /** Ends when they are uploaded. */
  add: (fileList: readonly File[]) => Promise<unknown>
  rename: (file: LibraryFile, newName: string) => void
  remove: (id: string) => void
}

const addressOf = ({ source, cdnUrl }: { source?: string; cdnUrl: string }) =>
  source || cdnUrl || undefined

export const libraryKinds = {
  images: {
    accept: 'image/*',
    label: 'Resource.Image',
    empty: 'emptyImageLibraryTitle',
    removing: 'deleteImageFileTitle',
    removingTips: 'deleteImageFileTips',
    list: () =>
      editorImageFileList
        // Members of a group come and go with it.
        .filter(({ groupId }) => !groupId)
        .map((image) => ({ id: image.id, fileName: image.id, address: addressOf(image) })),
    add: (fileList) =>
      dispatchAndWait({
        type: 'ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY',
        payload: { fileList, isMultipleFiles: true },
      }),
    rename: ({ id }, newId) =>
      dispatchEditorAction({ type: 'ASYNC_CHANGE_IMAGE_FILE_ID', payload: { oldId: id, newId } }),
    remove: (imageFileId) =>
      dispatchEditorAction({ type: 'ASYNC_DELETE_IMAGE_FILE', payload: { imageFileId } }),
  },
  sounds: {
    accept: 'audio/*',
    label: 'Resource.Sound',
    empty: 'emptySoundLibraryTitle',
    removing: 'deleteSoundFileTitle',
    removingTips: 'deleteSoundFileTips',
    list: () =>
      selectSoundFileList(editorStore.getState())
        .toArray()
        .map((sound) => ({ id: sound.id, fileName: sound.name, address: addressOf(sound) })),
    add: (fileList) =>
      dispatchAndWait({
        type: 'ASYNC_ADD_SOUND_UPLOAD',
        payload: { fileList, isMultipleFiles: true },
      }),
    rename: ({ id, fileName: oldName }, newName) =>
      dispatchEditorAction({ type: 'ASYNC_RENAME_SOUND', payload: { id, oldName, newName } }),
    remove: (id) => dispatchEditorAction({ type: 'ASYNC_REMOVE_SOUND', payload: { id } }),
  },
  icons: {
    accept: '.svg',
    label: 'Resource.Icon',
    empty: 'emptyIconLibraryTitle',
    removing: 'deleteIconFileTitle',
    removingTips: 'deleteIconFileTips',
    list: () =>
      selectIconFileList(editorStore.getState())
        .toArray()
        .map((icon) => ({ id: icon.id, fileName: `${icon.name}.svg`, address: addressOf(icon) })),
    add: (fileList) =>
      dispatchAndWait({ type: 'ASYNC_ADD_ICON_FROM_UPLOAD', payload: { fileList } }),
    rename: ({ id, fileName }, newName) =>
      dispatchEditorAction({
        type: 'ASYNC_RENAME_ICON',
        payload: { id, oldName: splitName(fileName)[0], newName: splitName(newName)[0] },
      }),
    remove: (id) => dispatchEditorAction({ type: 'ASYNC_REMOVE_ICON', payload: { id } }),
  },
} satisfies Record<string, LibraryKind>

/** "cat.png" is "cat" and ".png". */
export function splitName(fileName: string): [name: string, extension: string] {
  const point = fileName.lastIndexOf('.')
  return point < 0 ? [fileName, ''] : [fileName.slice(0, point), fileName.slice(point)]
}
