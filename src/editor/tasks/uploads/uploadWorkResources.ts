// Uploads the pictures, sounds and icons of the open work for as long as it is open. Guests upload nothing.
import { fetchFile } from '#base/files.ts'
import { settleAll } from '#base/settleAll.ts'
import { isDataUrl } from '#base/urls.ts'
import { isOnlyHere } from '#editor/coedit/areas/resources.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { selectUserInfo } from '#editor/store/selectors.ts'

import { createUploads } from './createUploads.ts'
import {
  listOutstandingIcons,
  listOutstandingImages,
  listOutstandingFiles,
  listOutstandingSounds,
  type OutstandingFile,
} from './outstandingFiles.ts'
import { uploadMedia } from './uploadFile.ts'

export const uploads = createUploads(goOnUploading)

/** Before others get the work: fails when they would miss a picture or sound. */
export async function uploadMissingResources(): Promise<void> {
  if (!isSignedIn()) return
  await uploadAll(listOutstandingFiles())
  const [missing] = listOutstandingFiles()
  if (missing) throw new Error(`${missing.file.id} isn't uploaded`)
}

/** Behind the open work. */
export function goOnUploading(): void {
  void uploadAll(listOutstandingFiles()).catch(console.error)
}

export const uploadImageResources = (): Promise<void> => uploadAll(listOutstandingImages())
export const uploadSoundResources = (): Promise<void> => uploadAll(listOutstandingSounds())
export const uploadIconResources = (): Promise<void> => uploadAll(listOutstandingIcons())

const isSignedIn = () => Boolean(selectUserInfo(editorStore.getState()))

/** Ends when each has had its try, and fails when one has failed. What only others have waits for them. */
async function uploadAll(files: readonly OutstandingFile[]): Promise<void> {
  if (!isSignedIn()) return
  const own = files.filter(({ file }) => isOnlyHere(file))
  await settleAll(own.map((one) => uploads.start(one.file.source!, () => upload(one))))
}

async function upload({ file, name, kind }: OutstandingFile): Promise<void> {
  // By now it may have another name, be removed, or have gone with its work.
  const listWaiting = () => listOutstandingFiles().filter((one) => one.file.source === file.source)
  if (!listWaiting().length) return
  const data = await readSource(file.source!, name)
  if (!data) return
  const cdnUrl = await uploadMedia(data, kind, uploads.noteMove)
  for (const { setAddress } of listWaiting()) setAddress(cdnUrl)
}

/** Nothing for broken data: no later try would mend them. */
function readSource(source: string, name: string): Promise<File | undefined> {
  const file = fetchFile(source, name)
  return isDataUrl(source) ? file.catch(() => undefined) : file
}
