import { httpClient } from '#base/httpClient.ts'
import { playerEnvironmentConfig, settings } from '#base/settings.ts'

/** A photo on a slow connection takes its time, but whoever waits for it must go on some day. */
const UPLOAD_LIMIT_MS = 120_000

interface UploadToken {
  /** The name under which the storage will keep the file. */
  filename: string
  token: string
}

/** Gives the public address of the picture; rejects when a request fails. */
export async function uploadImageToCdn(
  picture: Blob,
  prefix: string = playerEnvironmentConfig.cdnPath.root,
): Promise<string> {
  const { data: tokens } = await getUploadToken(picture.type, prefix)
  const [place] = tokens ?? []
  if (!place) throw new Error('the token service gave no token')
  const form = new FormData()
  // The storage reads them in this order.
  form.append('token', place.token)
  form.append('file', picture)
  form.append('key', place.filename)
  const { data: stored } = await httpClient.post<{ hash: string; key: string }>(
    playerEnvironmentConfig.apiQiniuHost,
    form,
    { withCredentials: false, timeout: UPLOAD_LIMIT_MS },
  )
  return `${settings.staticFileBase}${stored.key}?hash=${stored.hash}`
}

async function getUploadToken(
  type: string,
  prefix: string,
  count = 1,
): Promise<{ data?: UploadToken[] }> {
  const { data } = await httpClient.get<{ data?: UploadToken[] }>(
    `${playerEnvironmentConfig.apiOverseaServiceHost}/otter/rumple/cdn/token/${count}`,
    { params: { type, prefix, bucket: 'static' }, withCredentials: false },
  )
  return data
}
