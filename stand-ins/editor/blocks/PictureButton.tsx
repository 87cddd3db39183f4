import { useState } from 'react'

import { dispatchAndWait, formatIntlMessage } from '#editor/editor.ts'
import { ToviUploadButton } from '#kit/surfaces/ToviUploadButton.tsx'
import type { ImageFileRecord } from '#work/records.ts'

import { libraryKinds } from '../library/libraryKinds.ts'
import { followImport } from '../library/runningImports.ts'

/** Brings a picture from the disk into the work. */
export function PictureButton({ onImport }: { onImport: (picture: ImageFileRecord) => void }) {
  const [isAdding, setAdding] = useState(false)
  const add = (fileList: File[]) => {
    if (!fileList.length) return
    const adding = dispatchAndWait({
      type: 'ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY',
      payload: {
        fileList,
        // So the notice names the file that can't be used, and says what can.
        isMultipleFiles: true,
        onSuccess: ([picture]) => picture && onImport(picture),
      },
    })
    followImport(libraryKinds.images, adding)
    setAdding(true)
    const end = () => setAdding(false)
    adding.then(end, end)
  }
  return (
    <ToviUploadButton accept="image/*" onChange={add}>
      {/* A large photo takes its time. */}
      <button type="button" disabled={isAdding}>
        {formatIntlMessage(isAdding ? 'waitForAssetUploading' : 'uploadImageFile')}
      </button>
    </ToviUploadButton>
  )
}
