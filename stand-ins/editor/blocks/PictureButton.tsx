import type { ReactNode } from 'react'

import { dispatchAndWait, formatIntlMessage } from '#editor/editor.ts'
import { ToviUploadButton } from '#kit/surfaces/ToviUploadButton.tsx'
import type { ImageFileRecord } from '#work/records.ts'

import { libraryKinds } from '../library/libraryKinds.ts'
import { followImport } from '../library/runningImports.ts'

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
      const adding = dispatchAndWait({
        type: 'ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY',
        payload: { fileList, onSuccess: ([picture]) => picture && onImport(picture) },
      })
      followImport(libraryKinds.images, adding)
    }}
  >
    <button type="button">{children}</button>
  </ToviUploadButton>
)
