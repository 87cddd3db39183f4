import { checkImageFile } from '#base/fileChecks.ts'
import { getImageNaturalSize } from '#base/files.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { noteProjectChange } from '#editor/project/projectTurns.ts'
import {
  asyncUpdateProjectWidgetCommonAttribute,
  updateResourceLibraryArea,
} from '#editor/store/actions/creators.ts'
import type { ResourceTasks } from '#editor/store/actions/taskActions.ts'
import { dispatchEditorAction, getEditorLanguage } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import {
  addImageFile,
  addImageFromFile,
  deleteImageFile,
  fitIntoScreenSize,
  hasDefaultImageSize,
} from '#editor/store/widgets/imageFiles.ts'
import { uploadImageResources } from '#editor/tasks/uploads/uploadWorkResources.ts'
import { sendWidgetProperty } from '#editor/tasks/widgets/widgetProperties.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'
import { WidgetType } from '#work/widgetTypes.ts'

import { forgetFile } from './forgetFile.ts'
import { compressImage } from './imageQueue.ts'
import { importFiles } from './importFiles.ts'

/** The limits of size hold for the compressed pictures. */
export async function importImages({
  fileList = [],
  ...request
}: ResourceTasks['ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY']): Promise<void> {
  const language = getEditorLanguage()
  const images = Array.from(fileList, async (file) =>
    checkImageFile(await compress(file), language),
  )
  const message = getEditorMessage('importImageSuccess')
  await importFiles(images, request, {
    fileType: 'image',
    successToast: { message, duration: 1000, type: 'success' },
    add({ file, md5 }) {
      const image = addImageFromFile(file, md5)
      oTHelper.imageFileList?.clientOp.add(image)
      return image
    },
    upload: uploadImageResources,
  })
}

const compress = (file: File) =>
  new Promise<File>((resolve) => {
    void compressImage(file, resolve)
  })

export function addImages({
  imageFiles,
  isEmitOT = true,
}: ResourceTasks['ASYNC_ADD_IMAGE_FROM_RESOURCE']): void {
  for (const image of imageFiles) {
    addImageFile(image)
    if (isEmitOT) oTHelper.imageFileList?.clientOp.add(image)
  }
  noteProjectChange()
  dispatchEditorAction(updateResourceLibraryArea())
}

const TYPES_WITH_BACKGROUND: readonly string[] = [
  WidgetType.CANVAS_WIDGET,
  WidgetType.NEW_BUTTON_WIDGET,
  WidgetType.INPUT_WIDGET,
]

export async function showImageInWidget({
  imageFile,
  widgetId,
}: ResourceTasks['ASYNC_IMPORT_IMAGE_TO_IMAGE_WIDGET']): Promise<void> {
  const widget = getWidgetById(widgetId)
  if (!imageFile || !widget) return
  if (TYPES_WITH_BACKGROUND.includes(widget.type)) change('backgroundImage', imageFile.id)
  if (widget.type !== WidgetType.IMAGE_WIDGET) return
  const address = imageFile.source || imageFile.cdnUrl
  const isSizeFree = hasDefaultImageSize(widget)
  // First: the picture may get another name while its size is read, and what shows it follows.
  change('fileId', imageFile.id)
  // A friend's picture may still be on its way up: it shows when it has come.
  if (address && isSizeFree) change('size', fitIntoScreenSize(await getImageNaturalSize(address)))

  function change(key: string, value: unknown, isDrawn = true) {
    dispatchEditorAction(
      asyncUpdateProjectWidgetCommonAttribute(widgetId, key, value, isDrawn, isDrawn),
    )
  }
}

export function removeImage({
  imageFileId,
  isEmitOT,
}: ResourceTasks['ASYNC_DELETE_IMAGE_FILE']): void {
  // A co-editor who has deleted it may not know of all widgets that show it.
  for (const { widgetId, key, value } of deleteImageFile(imageFileId)) {
    sendWidgetProperty(getWidgetById(widgetId)!, key, value)
  }
  forgetFile('imageFileList', imageFileId, isEmitOT)
}
