// Pictures, sounds and icons lie on the device of whoever brings them until they are uploaded. This knows which
// ones of the open work have no address yet, and uploads them for as long as it is open. Guests upload nothing.
import { fetchFile } from '#base/files.ts'
import { settleAll } from '#base/settleAll.ts'
import { createLanes } from '#base/turns.ts'
import { isBlobUrl, isDataUrl, isHttpUrl } from '#base/urls.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { changeIconUrl, changeSoundUrl } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { selectIconFileList, selectSoundFileList, selectUserInfo } from '#editor/store/selectors.ts'
import { getImageFileList, setImageFileUrl } from '#editor/store/widgets/imageFiles.ts'
import type { ImageFileRecord } from '#work/records.ts'

import { uploadMedia, type UploadKind } from './uploadFile.ts'

/** Before others get the work: fails when they would miss a picture or sound. */
export async function uploadMissingResources(): Promise<void> {
  if (!isSignedIn()) return
  await uploadAll(listOutstanding())
  const [missing] = listOutstanding()
  if (missing) throw new Error(`${missing.file.id} isn't uploaded`)
}

/** Behind the open work. */
export const goOnUploading = (): void => void uploadAll(listOutstanding()).catch(console.error)

/** The names of those that this editor can neither show nor upload. */
export const listFilesOfOthers = (): string[] =>
  listOutstanding().flatMap((one) => (isHere(one) ? [] : one.name))

export const uploadImageResources = (): Promise<void> => uploadAll(listImages())
export const uploadSoundResources = (): Promise<void> => uploadAll(listSounds())
export const uploadIconResources = (): Promise<void> => uploadAll(listIcons())

const isSignedIn = () => Boolean(selectUserInfo(editorStore.getState()))

interface ResourceFile {
  id: string
  cdnUrl: string
  source?: string
}

interface OutstandingFile {
  file: ResourceFile
  kind: UploadKind
  /** The uploaded file gets its extension. */
  name: string
  setAddress: (cdnUrl: string) => void
}

const listOutstanding = () => [...listImages(), ...listSounds(), ...listIcons()]

const hasNoAddress = ({ cdnUrl, source = '' }: ResourceFile) => !cdnUrl && !isHttpUrl(source)

function listImages(): OutstandingFile[] {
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

const listSounds = (): OutstandingFile[] =>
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

const listIcons = (): OutstandingFile[] =>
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

/** Ends when each has had its try, and fails when one has failed. What only others have waits for them. */
async function uploadAll(files: readonly OutstandingFile[]): Promise<void> {
  if (!isSignedIn()) return
  await settleAll(files.filter(isHere).map(upload))
}

const isHere = ({ file: { source = '' } }: OutstandingFile) =>
  isDataUrl(source) || isBlobUrl(source)

/** By where the data are. Who asks during an upload waits for that one. */
const running = new Map<string, Promise<void>>()

function upload(outstanding: OutstandingFile): Promise<void> {
  const source = outstanding.file.source!
  const known = running.get(source)
  if (known) return known
  const started = inUploadLane(() => tryToUpload(outstanding)).finally(() => running.delete(source))
  running.set(source, started)
  return started
}

/** On a slow line more of them would starve each other. */
const inUploadLane = createLanes(3)

async function tryToUpload({ file, name, kind }: OutstandingFile): Promise<void> {
  // By now it may have another name, be removed, or have gone with its work.
  const listWaiting = () => listOutstanding().filter((one) => one.file.source === file.source)
  if (!listWaiting().length) return
  try {
    const data = await readSource(file.source!, name)
    if (!data) return
    const cdnUrl = await uploadMedia(data, kind)
    for (const { setAddress } of listWaiting()) setAddress(cdnUrl)
    pauseMs = SHORTEST_PAUSE_MS
  } catch (error) {
    tryAgainLater()
    throw error
  }
}

/** Nothing for broken data: no later try would mend them. */
function readSource(source: string, name: string): Promise<File | undefined> {
  const file = fetchFile(source, name)
  return isDataUrl(source) ? file.catch(() => undefined) : file
}

const SHORTEST_PAUSE_MS = 5_000
const LONGEST_PAUSE_MS = 60_000
let pauseMs = SHORTEST_PAUSE_MS
let pause: ReturnType<typeof setTimeout> | undefined

function tryAgainLater(): void {
  if (pause !== undefined) return
  pause = setTimeout(tryAgain, pauseMs)
  window.addEventListener('online', tryAgain)
  pauseMs = Math.min(2 * pauseMs, LONGEST_PAUSE_MS)
}

function tryAgain(): void {
  clearTimeout(pause)
  pause = undefined
  window.removeEventListener('online', tryAgain)
  goOnUploading()
}
