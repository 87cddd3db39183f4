import { xhrRequest } from './xhrRequest.ts'

interface Options {
  onprogress?: (progress: ProgressEvent) => void
  timeout?: number
  signal?: AbortSignal
}

/** Posts a file as a form, whose fields the storage reads before it. */
export class ObjectStorageUploader {
  async upload(
    file: Blob,
    address: string,
    fields: Record<string, string | number>,
    options: Options,
  ): Promise<void> {
    const data = new FormData()
    for (const [name, value] of Object.entries(fields)) data.append(name, String(value))
    data.append('file', file)
    await xhrRequest(address, { method: 'post', data, ...options })
  }
}
