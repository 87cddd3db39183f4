import { settings } from '#base/settings.ts'

/** A slow upload may take its time, but one that stands still must end some day. */
const PATIENCE_MS = 60_000
/** Before its first byte it may wait for others: the browser has few connections for each host. */
const QUEUE_PATIENCE_MS = 300_000

/** Gives what uploads this file. It rejects when the storage refuses the file or answers no more. */
export async function prepareUpload(file: File, path: string, token: string, patienceMs?: number) {
  const { upload } = await import('qiniu-js')
  const [protocol, host] = settings.apiQiniuHost.split('://') as ['http' | 'https', string]
  const prepared = upload(file, path, token, undefined, {
    // Without these options the library asks a public host where to upload, and tells another one how it went.
    uphost: host,
    upprotocol: protocol,
    disableStatisticsReport: true,
  })

  return async (
    signal: AbortSignal,
    onprogress?: (progress: unknown) => void,
  ): Promise<{ hash: string }> => {
    let patience: number | undefined
    let end = () => {}
    try {
      return await new Promise((resolve, reject) => {
        const wait = (limitMs: number) => {
          clearTimeout(patience)
          patience = window.setTimeout(
            () => reject(new Error('the upload makes no progress')),
            limitMs,
          )
        }
        wait(patienceMs ?? QUEUE_PATIENCE_MS)
        signal.addEventListener('abort', () => reject(new Error('the upload was cancelled')))
        const subscription = prepared.subscribe({
          next(progress) {
            wait(patienceMs ?? PATIENCE_MS)
            onprogress?.(progress)
          },
          error: reject,
          complete: resolve,
        })
        end = () => subscription.unsubscribe()
      })
    } finally {
      clearTimeout(patience)
      end()
    }
  }
}
