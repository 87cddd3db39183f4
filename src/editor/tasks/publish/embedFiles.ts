// A work that people take with them has its pictures, sounds and icons within it: their addresses lead back to
// the services that it comes from.
import { blobToDataUrl, fetchAsDataUrl } from '#base/files.ts'
import { describeRequestFailure } from '#base/httpClient.ts'
import { createLanes } from '#base/turns.ts'
import type { ProjectJson } from '#editor/project/savedProject.ts'
import { findLocalSource, nameFile } from '#editor/store/widgets/savedResources.ts'
import { downloadFile } from '#editor/tasks/backend/requests.ts'

/** Gives the names of those that can't be had now. They keep their addresses. */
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
      // What this page still has is at hand without a network, too.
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
  return missing
}
