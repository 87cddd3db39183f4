import { settings } from '#base/settings.ts'

/** A slow upload may take its time, but one that stands still must end some day. */
const PATIENCE_MS = 60_000

/** Gives what uploads this file. It rejects when the storage refuses the file or answers no more. */
export async function prepareUpload(file: File, path: string, token: string) {
  const { upload } = await import('qiniu-js')
  const [protocol, host] = settings.apiQiniuHost.split('://') as ['http' | 'https', string]
  const prepared = upload(file, path, token, undefined, {
    // Else it asks a public host where to go, and tells another one how it went.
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
        const wait = () => {
          clearTimeout(patience)
          patience = window.setTimeout(
            () => reject(new Error('the upload makes no progress')),
            PATIENCE_MS,
          )
        }
        wait()
        signal.addEventListener('abort', () => reject(new Error('the upload was cancelled')))
        const subscription = prepared.subscribe({
          next(progress) {
            wait()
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
