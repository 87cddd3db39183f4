// The pictures, sounds and icons of the project. What only this device has of them never leaves it.
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import {
  addIconState,
  addSoundState,
  asyncChangeImageFileId,
  asyncDeleteImageFile,
  asyncRemoveIcon,
  asyncRemoveSound,
  changeIconUrl,
  changeSoundUrl,
  removeIconState,
  removeSoundState,
  renameIconState,
  renameSoundState,
  updateEditArea,
  updatePreviewArea,
  updateResourceLibraryArea,
} from '#editor/store/actions/creators.ts'
import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectIconFileList, selectSoundFileList } from '#editor/store/selectors.ts'
import {
  addImageFile,
  getImageFileList,
  removeImageFile,
  setImageCdnUrl,
} from '#editor/store/widgets/imageFiles.ts'
import type { IconFileRecord, ImageFileRecord, SoundFileRecord } from '#work/records.ts'
import type { JSONOp } from 'ot-json1'

import {
  copyShared,
  findRecord,
  insertItemOp,
  readRemoved,
  readShared,
  send,
  type ServerOp,
  setOp,
} from './sharedValues.ts'

type ResourceFile = ImageFileRecord | SoundFileRecord | IconFileRecord

interface ResourceHooks<File> {
  getShown: () => Iterable<File>
  /** It comes back at another place: all that shows it stays. */
  takeOut: (id: string) => void
  remove: (id: string) => EditorAction
  add: (file: File, index: number) => void
  change: (file: File, key: string, index: number) => void
}

function shareFiles<File extends ResourceFile>(list: string, hooks: ResourceHooks<File>) {
  /** On their way to another place. Only the editor's own records know what isn't uploaded. */
  const moved = new Map<string, File>()

  return {
    addFile: (file: File): void => send(insertItemOp([list], { ...file, source: '' })),
    removeFile: (id: string): void => {
      const path = findRecord([list], id)
      if (path) send(setOp(path, undefined))
    },
    replace: (id: string, key: string, value: string): void => send(fieldOp(id, key, value)),
    fieldOp,

    serverOp: {
      pick({ path, op }) {
        if (path[0] !== list || path.length !== 2) return
        const id = readRemoved<File>(path)?.id
        const shown = [...hooks.getShown()].find((file) => file.id === id)
        if (!id || !shown) return
        if (op.r) {
          dispatchEditorAction(hooks.remove(id))
          return
        }
        moved.set(id, shown)
        hooks.takeOut(id)
      },
      drop({ path }) {
        const [root, index, key] = path as [string, number, string?]
        const file = copyShared<File>([list, index])
        if (root !== list || !file) return
        if (key === undefined) {
          hooks.add(moved.get(file.id) ?? file, index)
          moved.delete(file.id)
        } else hooks.change(file, key, index)
        dispatchEditorAction(updateResourceLibraryArea())
        dispatchEditorAction(updatePreviewArea())
        dispatchEditorAction(updateEditArea())
      },
    } satisfies ServerOp,
  }

  function fieldOp(id: string, key: string, value: string): JSONOp {
    const path = findRecord([list], id)
    return path ? setOp([...path, key], value) : null
  }
}

const images = shareFiles<ImageFileRecord>('imageFileList', {
  getShown: getImageFileList,
  takeOut: removeImageFile,
  remove: (id) => asyncDeleteImageFile(id, false),
  add: (image, index) => addImageFile(image, index),
  change({ id, cdnUrl }, key, index) {
    if (key === 'cdnUrl') setImageCdnUrl(id, cdnUrl)
    const shown = getImageFileList()[index]
    // The members of a group are renamed with it.
    if (key === 'id' && shown && shown.id !== id) {
      dispatchEditorAction(asyncChangeImageFileId(id, shown.id, false))
    }
  },
})

export const imageFileList = {
  clientOp: {
    add: images.addFile,
    remove: images.removeFile,
    replaceImageFileId(oldId: string, newId: string): void {
      const files = readShared<ImageFileRecord[]>(['imageFileList']) ?? []
      const members = files.flatMap(({ id, groupId }) => (groupId === oldId ? id : []))
      send(
        ...members.map((id) => images.fieldOp(id, 'groupId', newId)),
        images.fieldOp(oldId, 'id', newId),
      )
    },
    replaceImageFileCdnUrl: (id: string, cdnUrl: string): void =>
      images.replace(id, 'cdnUrl', cdnUrl),
  },
  serverOp: images.serverOp,
}

const sounds = shareFiles<SoundFileRecord>('soundFileList', {
  getShown: () => selectSoundFileList(editorStore.getState()),
  takeOut: (id) => dispatchEditorAction(removeSoundState(id)),
  remove: (id) => asyncRemoveSound(id, false),
  add: (sound, index) => dispatchEditorAction(addSoundState([sound], index)),
  change({ id, name, cdnUrl }, key) {
    if (key === 'cdnUrl') dispatchEditorAction(changeSoundUrl(id, cdnUrl))
    if (key !== 'name') return
    const shown = selectSoundFileList(editorStore.getState()).find((sound) => sound.id === id)
    dispatchEditorAction(renameSoundState(id, name))
    const field = ['audio_sound_file_list_dropdown', 'SOUND_FILE_ID'] as const
    if (shown) workspaceManager.replaceTextValue(...field, shown.name, name)
  },
})

export const soundFileList = {
  clientOp: {
    add: (files: readonly SoundFileRecord[]): void => files.forEach(sounds.addFile),
    remove: sounds.removeFile,
    replaceSoundName: (id: string, name: string): void => sounds.replace(id, 'name', name),
    replaceSoundFileCdnUrl: (id: string, cdnUrl: string): void =>
      sounds.replace(id, 'cdnUrl', cdnUrl),
  },
  serverOp: sounds.serverOp,
}

const icons = shareFiles<IconFileRecord>('iconFileList', {
  getShown: () => selectIconFileList(editorStore.getState()),
  takeOut: (id) => dispatchEditorAction(removeIconState(id)),
  remove: (id) => asyncRemoveIcon(id, false),
  add: (icon, index) => dispatchEditorAction(addIconState([icon], index)),
  change({ id, name, cdnUrl }, key) {
    if (key === 'cdnUrl') dispatchEditorAction(changeIconUrl(id, cdnUrl))
    if (key === 'name') dispatchEditorAction(renameIconState(id, name))
  },
})

export const iconFileList = {
  clientOp: {
    add: (files: readonly IconFileRecord[]): void => files.forEach(icons.addFile),
    remove: icons.removeFile,
    replaceIconName: (id: string, name: string): void => icons.replace(id, 'name', name),
    replaceIconFileCdnUrl: (id: string, cdnUrl: string): void =>
      icons.replace(id, 'cdnUrl', cdnUrl),
  },
  serverOp: icons.serverOp,
}
