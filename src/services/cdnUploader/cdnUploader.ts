// Puts files on the content delivery network: into the first storage, or a second one when that fails.
import { prepareUpload } from './cdnStorage.ts'
import { ObjectStorageUploader } from './objectStorage.ts'
import { setUploadEnvironment, type UploadEnvironment } from './uploadEnvironment.ts'
import { sendUploadReport } from './uploadReports.ts'
import {
  requestFallbackUploadToken,
  requestUploadToken,
  type UploadPlace,
  type UploadTokenQuery,
  type UploadType,
} from './uploadTokens.ts'

interface CdnUploaderOptions {
  projectName: string
  region?: string
  /** "dev", "staging" or "test"; all else is production. */
  env?: string
  config?: Partial<UploadEnvironment>
}

export interface UploadOptions {
  onprogress?: (progress: unknown) => void
  /** How long the first storage may stand still, or keep the file waiting, in place of minutes. */
  patienceMs?: number
  /** In milliseconds, for the second storage alone. */
  timeout?: number
  onsuccess?: (result: UploadResult) => void
  onerror?: (error: unknown) => void
  persistentOption?: string
  /** Refuses a name that is taken already. */
  insertOnly?: boolean
  type?: UploadType
  /** The file's path on the network. */
  filename?: string
  authToken?: string
}

export interface UploadResult {
  url: string
  filename: string
  hash?: string
  transcodeUrl?: string
  sliceUrl?: string
}

/** Ends with one call of `onsuccess` or `onerror`, or with none once it is cancelled. */
interface UploadTask {
  start: () => void
  cancel: () => void
}

export class CdnUploader {
  readonly projectName: string
  readonly region: string

  /** Its environment becomes that of all uploaders of the page. */
  constructor({ projectName, region = 'hd', env, config }: CdnUploaderOptions) {
    this.projectName = projectName
    this.region = region
    setUploadEnvironment(env, config)
  }

  /** Gives nothing when there is no file or no token for it: `onerror` has heard why. */
  async create(
    file: File | undefined,
    options: UploadOptions = {},
  ): Promise<UploadTask | undefined> {
    if (!file) {
      options.onerror?.('文件不允许为空！')
      return undefined
    }
    const { type = 'normal', insertOnly = true, persistentOption, authToken } = options
    const filename = options.filename || file.name || `${Date.now()}.${file.type}`
    const query: UploadTokenQuery = {
      projectName: this.projectName,
      filePaths: filename,
      filePath: filename,
      tokensCount: 1,
      fileSign: 'p1',
      insertOnly,
      persistentOption,
    }
    try {
      const place = await requestUploadToken(type, query, authToken)
      const upload = await prepareUpload(file, place.file_path, place.token, options.patienceMs)
      return createTask(options, async (signal) => {
        try {
          const stored = await upload(signal, options.onprogress)
          const addresses = reportStored(type, place, this.region)
          console.log('done', stored)
          return { filename, hash: stored.hash, ...addresses }
        } catch (error) {
          if (signal.aborted) throw error
          return uploadToFallback(file, query, signal, options)
        }
      })
    } catch (error) {
      console.error(error)
      options.onerror?.(error)
      return undefined
    }
  }
}

function createTask(
  { onsuccess, onerror }: UploadOptions,
  upload: (signal: AbortSignal) => Promise<UploadResult>,
): UploadTask {
  const cancelling = new AbortController()
  const { signal } = cancelling
  let isStarted = false
  return {
    start() {
      if (isStarted) return
      isStarted = true
      void upload(signal).then(
        (result) => signal.aborted || onsuccess?.(result),
        (error: unknown) => signal.aborted || onerror?.(error),
      )
    },
    cancel() {
      if (isStarted) cancelling.abort()
    },
  }
}

/** Gives the public addresses, and reports each file that the storage has or will make. */
function reportStored(type: UploadType, place: UploadPlace, region: string) {
  const { bucket, bucket_url } = place
  const report = (file_path: string, region: string) => {
    const source = bucket_url + file_path
    sendUploadReport([{ cdn: 'qiniu', bucket, file_path, region, source, status: 1 }])
    return source
  }
  const url = report(place.file_path, region)
  if (type === 'transcode') return { url, transcodeUrl: report(place.transcode_path, 'hd') }
  return type === 'slice' ? { url, sliceUrl: bucket_url + place.m3u8_file_path } : { url }
}

async function uploadToFallback(
  file: File,
  query: UploadTokenQuery,
  signal: AbortSignal,
  { authToken, onprogress, timeout = 200_000 }: UploadOptions,
): Promise<UploadResult> {
  const place = await requestFallbackUploadToken(query, authToken)
  const { bucket, file_path } = place
  const fields = {
    key: file_path,
    policy: place.policy,
    OSSAccessKeyId: place.access_key,
    success_action_status: 200,
    signature: place.token,
    bucket,
  }
  const options = { onprogress, timeout, signal }
  await new ObjectStorageUploader().upload(file, place.upload_url, fields, options)
  const url = place.bucket_url + file_path
  const record = { bucket, file_path, region: 'hd' }
  sendUploadReport([
    { cdn: 'qiniu', ...record, source: '', status: 0 },
    { cdn: 'aliyun', ...record, source: url, status: 1 },
  ])
  return { url, filename: file_path }
}
