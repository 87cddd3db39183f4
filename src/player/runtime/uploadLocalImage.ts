import { dataUrlToBlob, fetchBlob } from '#base/files.ts'
import { describeRequestFailure } from '#base/httpClient.ts'
import { playerEnvironmentConfig } from '#base/settings.ts'
import { isBlobUrl, isDataImageUrl, isDeviceFileUrl } from '#base/urls.ts'
import { uploadImageToCdn } from '#services/imageUpload.ts'

import { isNotedDeviceFile, readDeviceFile } from './deviceFiles.ts'

/** True for the address of a picture that only this phone has. */
export const isLocalImage = (text: string): boolean =>
  isDataImageUrl(text) || isBlobUrl(text) || isNotedDeviceFile(text)

/**
 * The public address of a picture that only this phone has. Null for any other text, and when the
 * upload fails: keep the text itself then.
 */
export async function uploadLocalImage(text: string): Promise<string | null> {
  if (!isLocalImage(text)) return null
  try {
    const picture = await loadLocalFileAsBlob(text)
    if (!picture) throw new Error('there is no picture')
    return await uploadImageToCdn(picture, playerEnvironmentConfig.cdnPath.playerUnstable)
  } catch (failure) {
    console.error('图片上传失败', describeRequestFailure(failure))
    return null
  }
}

/** Null for a text that is no local address, and for what can't be read as a file or is empty. */
async function loadLocalFileAsBlob(text: string): Promise<Blob | null> {
  const file = await readLocalFile(text)
  return file?.size ? file : null
}

function readLocalFile(text: string): Promise<Blob | undefined> | Blob | undefined {
  if (isDataImageUrl(text)) return dataUrlToBlob(text)
  if (isBlobUrl(text)) return fetchBlob(text)
  return isDeviceFileUrl(text) ? readDeviceFile(text) : undefined
}
