import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex } from '@noble/hashes/utils.js'

import type { FileCheckResult } from '#base/fileChecks.ts'
import { delay, inTime } from '#base/timing.ts'
import {
  countProjectChanges,
  isProjectSaved,
  projectOpenings,
} from '#editor/project/projectTurns.ts'
import type { ToastInfo } from '#editor/store/actions/commonActions.ts'
import {
  setProjectModified,
  showCommonToastInfo,
  showImportFailToast,
  updateResourceLibraryArea,
} from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'

interface FileKind<Checked, Added> {
  fileType: 'image' | 'sound'
  successToast: ToastInfo
  add: (file: Checked & { md5: string }) => Added
  upload: () => Promise<void>
}

/** Takes the files that pass their check, in their order, and tells how it went. */
export async function importFiles<Checked extends FileCheckResult, Added>(
  checks: readonly Promise<Checked>[],
  request: { onSuccess?: (added: readonly Added[]) => void; isMultipleFiles?: boolean },
  { fileType, successToast, add, upload }: FileKind<Checked, Added>,
): Promise<void> {
  const isProjectGone = projectOpenings.follow()
  const files = await countAsChange(checks.map(readFile))
  await whenOpen()
  if (isProjectGone()) return
  const accepted = files.filter(({ status }) => status === 'success')
  const refused = files.filter(({ status }) => status === 'fail')
  if (accepted.length) dispatchEditorAction(setProjectModified(true))
  if (!refused.length) dispatchEditorAction(showCommonToastInfo(successToast))
  else if (request.isMultipleFiles) dispatchEditorAction(showImportFailToast(refused, fileType))
  else {
    const look = { showCloseIcon: false, showPrefixIcon: false }
    const { message } = refused[0]!
    dispatchEditorAction(showCommonToastInfo({ message, type: 'error', ...look }))
  }
  if (!accepted.length) return
  const added = accepted.map(add)
  request.onSuccess?.(added)
  dispatchEditorAction(updateResourceLibraryArea())
  await upload()
}

/** Files that somebody has chosen aren't in the work yet. What is saved meanwhile lacks them. */
const coming = new Set<Promise<void>>()
export const areFilesComing = (): boolean => coming.size > 0

/** Ends when all files are in the work, or when none has got any further for a minute: then the user hears of it. */
export async function waitForComingFiles(): Promise<void> {
  if (!areFilesComing()) return
  try {
    while (areFilesComing()) await inTime(Promise.race(coming), LARGEST_FILE_MS)
  } catch (error) {
    console.error(error)
    const message = '有的素材还在处理，这次没有带上。请等它们出现后再试一次'
    dispatchEditorAction(showCommonToastInfo({ message, duration: 10_000 }))
  }
  // Files that are ready enter the work right after that.
  await delay(0)
}

const LARGEST_FILE_MS = 60_000

/** Large photos take their time: who leaves before they are there hears that they would be lost. */
async function countAsChange<Checked extends FileCheckResult>(
  files: readonly Promise<Checked>[],
): Promise<Checked[]> {
  const isSaved = isProjectSaved()
  dispatchEditorAction(setProjectModified(true))
  const changeCount = countProjectChanges()
  for (const file of files) {
    const end = () => void coming.delete(arrival)
    const arrival = file.then(end, end)
    coming.add(arrival)
  }
  const checked = await Promise.all(files)
  const isAnyAccepted = checked.some(({ status }) => status === 'success')
  if (!isAnyAccepted && isSaved && countProjectChanges() === changeCount) {
    dispatchEditorAction(setProjectModified(false))
  }
  return checked
}

/** By its hash co-editors tell a file from another one of the same name, also before it is uploaded. */
async function readFile<Checked extends FileCheckResult>(check: Promise<Checked>) {
  const checked = await check
  // A refused file may be of any size.
  if (checked.status === 'fail') return { ...checked, md5: '' }
  const { name, type } = checked.file
  const data = await checked.file.arrayBuffer()
  // A copy: the file on the disk may be gone before it is uploaded or saved.
  const file = new File([data], name, { type })
  return { ...checked, file, md5: bytesToHex(md5(new Uint8Array(data))) }
}

/** Until the work is open, its files may still be replaced by those that co-editors share. */
async function whenOpen(): Promise<void> {
  while (!editorStore.getState().common.isProjectFinishedOpen) {
    await new Promise<void>((resolve) => {
      const end = editorStore.subscribe(() => {
        end()
        resolve()
      })
    })
  }
}
