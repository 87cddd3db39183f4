// Uploads the pictures, sounds and icons of the open work for as long as it is open. Guests upload nothing.
import { fetchFile } from '#base/files.ts'
import { settleAll } from '#base/settleAll.ts'
import { delay } from '#base/timing.ts'
import { createLanes } from '#base/turns.ts'
import { isDataUrl } from '#base/urls.ts'
import { isOnlyHere } from '#editor/coedit/areas/resources.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { selectUserInfo } from '#editor/store/selectors.ts'

import {
  listOutstandingIcons,
  listOutstandingImages,
  listOutstandingFiles,
  listOutstandingSounds,
  type OutstandingFile,
} from './outstandingFiles.ts'
import { uploadMedia } from './uploadFile.ts'

/** Before others get the work: fails when they would miss a picture or sound. */
export async function uploadMissingResources(): Promise<void> {
  if (!isSignedIn()) return
  await uploadAll(listOutstandingFiles())
  const [missing] = listOutstandingFiles()
  if (missing) throw new Error(`${missing.file.id} isn't uploaded`)
}

/** Behind the open work. */
export const goOnUploading = (): void => void uploadAll(listOutstandingFiles()).catch(console.error)

/**
 * For whoever writes the whole work down: what is on its way would go a second time within the file, and a slow
 * line hardly carries that. Ends at the latest when nothing moves.
 */
export async function waitForMovingUploads(): Promise<void> {
  while (running.size && Date.now() - movedAt < STILL_MS) await delay(100)
}

const STILL_MS = 5_000
let movedAt = 0
const noteMove = () => {
  movedAt = Date.now()
}

export const uploadImageResources = (): Promise<void> => uploadAll(listOutstandingImages())
export const uploadSoundResources = (): Promise<void> => uploadAll(listOutstandingSounds())
export const uploadIconResources = (): Promise<void> => uploadAll(listOutstandingIcons())

const isSignedIn = () => Boolean(selectUserInfo(editorStore.getState()))

/** Ends when each has had its try, and fails when one has failed. What only others have waits for them. */
async function uploadAll(files: readonly OutstandingFile[]): Promise<void> {
  if (!isSignedIn()) return
  await settleAll(files.filter(({ file }) => isOnlyHere(file)).map(upload))
}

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
  const listWaiting = () => listOutstandingFiles().filter((one) => one.file.source === file.source)
  if (!listWaiting().length) return
  try {
    const data = await readSource(file.source!, name)
    if (!data) return
    noteMove()
    const cdnUrl = await uploadMedia(data, kind, { onprogress: noteMove })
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
