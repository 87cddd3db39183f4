import { createJsonFile, dataUrlToFile, getFileExtension } from '#base/files.ts'
import { generateId } from '#base/ids.ts'
import { environmentConfig, settings } from '#base/settings.ts'
import {
  CdnUploader,
  type UploadOptions,
  type UploadResult,
} from '#services/cdnUploader/cdnUploader.ts'

/** The name of the uploaded file begins with it. */
export type UploadKind = 'IMAGE' | 'SOUND' | 'JSON'

const SLOW_BYTES_PER_MS = 20

let uploader: CdnUploader | undefined

function getUploader(): CdnUploader {
  const { productCode, env, pid, openServiceHost } = environmentConfig
  uploader ??= new CdnUploader({
    projectName: productCode,
    env,
    config: { pid, api: openServiceHost },
  })
  return uploader
}

interface Options extends Pick<UploadOptions, 'patienceMs' | 'timeout' | 'onprogress'> {
  signal?: AbortSignal
}

export const uploadFile = (
  file: File | undefined,
  kind: UploadKind = 'IMAGE',
  { signal, ...options }: Options = {},
): Promise<UploadResult> =>
  new Promise((resolve, reject) => {
    const end = () => reject(new Error('another project has been opened'))
    if (signal?.aborted) return end()
    const name = `${generateId(kind)}_${Date.now()}${getFileExtension(file?.name ?? '')}`
    const upload = getUploader().create(file, {
      filename: `${environmentConfig.productCode}/${name}`,
      ...options,
      onsuccess: resolve,
      onerror: (error) => reject(typeof error === 'string' ? new Error(error) : error),
    })
    upload.then((task) => task?.start(), reject)
    signal?.addEventListener('abort', () => {
      end()
      void upload.then((task) => task?.cancel())
    })
  })

/** Gives the address under which people get the picture or sound. */
export async function uploadMedia(
  file: File,
  kind?: UploadKind,
  options?: Options,
): Promise<string> {
  const { url } = await uploadFile(file, kind, options)
  const { uploadedFileBase, mainFileBase } = settings
  return url.startsWith(uploadedFileBase) ? mainFileBase + url.slice(uploadedFileBase.length) : url
}

/** The empty text for what is no picture. */
export async function uploadScreenshot(dataUrl: string, onprogress?: () => void): Promise<string> {
  const file = dataUrlToFile(dataUrl, 'screenshot.png')
  return file ? uploadMedia(file, 'IMAGE', { onprogress }) : ''
}

export const uploadProjectJson = (json: string): Promise<string> => uploadJson(json, 'project.json')

/** Somebody waits for it, and can try again. A big work needs more time on a slow line. */
export async function uploadJson(json: string, fileName: string): Promise<string> {
  const limitMs = 20_000 + json.length / SLOW_BYTES_PER_MS
  const limits = { patienceMs: limitMs, timeout: limitMs }
  return (await uploadFile(createJsonFile(json, fileName), 'JSON', limits)).url
}
