// What one does to the pictures, sounds and icons of the work.
import type { ResourceTasks } from '#editor/store/actions/taskActions.ts'
import type { TaskHandlers } from '#editor/store/handlerTask.ts'
import { goOnUploading } from '#editor/tasks/uploads/uploadWorkResources.ts'

import { addIcons, importIcons, removeIcon, renameIcon } from './icons.ts'
import { addImages, importImages, removeImage, showImageInWidget } from './images.ts'
import { renameImage } from './renameImage.ts'
import {
  addSounds,
  changeSoundId,
  importSounds,
  playSoundInWidget,
  removeSound,
  renameSound,
} from './sounds.ts'

export const resourceHandlers: TaskHandlers<ResourceTasks> = {
  ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY: ({ payload }) => importImages(payload),
  ASYNC_ADD_IMAGE_FROM_RESOURCE: ({ payload }) => addImages(payload),
  ASYNC_IMPORT_IMAGE_TO_IMAGE_WIDGET: ({ payload }) => showImageInWidget(payload),
  ASYNC_CHANGE_IMAGE_FILE_ID: ({ payload }) => renameImage(payload),
  ASYNC_DELETE_IMAGE_FILE: ({ payload }) => removeImage(payload),

  ASYNC_ADD_SOUND_UPLOAD: ({ payload }) => importSounds(payload),
  ASYNC_ADD_SOUND_FROM_RESOURCE: ({ payload }) => addSounds(payload),
  ASYNC_IMPORT_SOUND_TO_AUDIO_WIDGET: ({ payload }) => playSoundInWidget(payload),
  ASYNC_RENAME_SOUND: ({ payload }) => renameSound(payload),
  ASYNC_CHANGE_SOUND_FILE_ID: ({ payload }) => changeSoundId(payload),
  ASYNC_REMOVE_SOUND: ({ payload }) => removeSound(payload),

  ASYNC_ADD_ICON_FROM_UPLOAD: ({ payload }) => importIcons(payload),
  ASYNC_ADD_ICON_FROM_RESOURCE: ({ payload }) => addIcons(payload),
  ASYNC_RENAME_ICON: ({ payload }) => renameIcon(payload),
  ASYNC_REMOVE_ICON: ({ payload }) => removeIcon(payload),

  ASYNC_UPLOAD_MISSING_RESOURCES: goOnUploading,
}
