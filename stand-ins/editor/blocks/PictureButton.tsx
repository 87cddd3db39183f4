import type { ReactNode } from 'react'

import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'
import { ToviUploadButton } from '#kit/surfaces/ToviUploadButton.tsx'
import type { ImageFileRecord } from '#work/records.ts'

interface Props {
  onImport: (picture: ImageFileRecord) => void
  children?: ReactNode
}

/** Brings a picture from the disk into the work. */
export const PictureButton = ({
  onImport,
  children = formatIntlMessage('uploadImageFile'),
}: Props) => (
  <ToviUploadButton
    accept="image/*"
    onChange={(fileList) => {
      if (!fileList.length) return
      dispatchEditorAction({
        type: 'ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY',
        payload: { fileList, onSuccess: ([picture]) => picture && onImport(picture) },
      })
    }}
  >
    <button type="button">{children}</button>
  </ToviUploadButton>
)
