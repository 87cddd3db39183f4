// A work that people take with them has its pictures, sounds and icons within it: their addresses lead back to
// the services that it comes from.
import { blobToDataUrl, fetchAsDataUrl } from '#base/files.ts'
import { describeRequestFailure } from '#base/httpClient.ts'
import { settleAll } from '#base/settleAll.ts'
import { inTime } from '#base/timing.ts'
import { createLanes } from '#base/turns.ts'
import { isHttpUrl } from '#base/urls.ts'
import type { ProjectJson } from '#editor/project/savedProject.ts'
import { findLocalSource, nameFile } from '#editor/store/widgets/savedResources.ts'
import { downloadFile } from '#editor/tasks/backend/requests.ts'

/** Nobody waits longer for pictures of screens. */
const THUMBNAIL_LIMIT_MS = 5000

/** Gives the names of files that can't be had now. They keep their addresses. */
export async function embedFiles(project: ProjectJson): Promise<string[]> {
  const { imageFileList, soundFileList, iconFileList } = project
  const files = [...imageFileList, ...soundFileList, ...iconFileList].filter(({ cdnUrl }) => cdnUrl)
  const inLane = createLanes(3)
  let isStorageSilent = false
  const download = async (address: string) => {
    // Each of them would take its time to fail.
    if (isStorageSilent) throw new Error(`nobody answers for ${address}`)
    try {
      return await blobToDataUrl(await downloadFile(address, 'blob'))
    } catch (error) {
      isStorageSilent ||= (error as { code?: string }).code === 'ERR_CANCELED'
      throw error
    }
  }
  const missing: string[] = []
  await Promise.all(
    files.map(async (file) => {
      // Files that this page still has are at hand without a network, too.
      const source = findLocalSource(file.cdnUrl)
      try {
        file.source = await (source ? fetchAsDataUrl(source) : inLane(() => download(file.cdnUrl)))
        file.cdnUrl = ''
      } catch (error) {
        console.error(describeRequestFailure(error))
        missing.push(nameFile(file))
      }
    }),
  )
  const thumbnails = Object.values(project.screens).map(async (screen) => {
    const address = screen.snapshot
    if (!isHttpUrl(address)) return
    // Without a picture the work gets another cover where it is opened and saved, in place of a torn one.
    screen.snapshot = ''
    screen.snapshot = await inLane(() => download(address))
  })
  await inTime(settleAll(thumbnails), THUMBNAIL_LIMIT_MS).catch((error: unknown) =>
    console.error(describeRequestFailure(error)),
  )
  return missing
}
