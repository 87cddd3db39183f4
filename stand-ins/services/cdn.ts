import { settings } from '../../src/base/settings.ts'
import type { Service, ServiceRequest } from './server.ts'

const BUCKET = 'tovi'

/** What the editor's uploader asks beside the storage: tokens before, and reports afterwards. */
export const cdn: Service = () => ({
  'GET /cdn/qi-niu/tokens/uploading': (request) => {
    const { file_path, token, ...bucket } = placeOf(request)
    if (request.query.get('cdnName') !== 'aliyun') {
      return { tokens: [{ file_path, token }], ...bucket }
    }
    const upload_url = `http://${request.headers.get('host')}/object-storage`
    const keys = { access_key: 'key', policy: 'policy' }
    return { tokens: [{ file_path, token, ...keys }], upload_url, ...bucket }
  },
  'GET /cdn/qi-niu/tokens/videos/transcoding': (request) => {
    const place = placeOf(request)
    return { ...place, transcode_path: place.file_path + '.mp4' }
  },
  'GET /cdn/qi-niu/tokens/videos': (request) => {
    const place = placeOf(request)
    return { ...place, m3u8_file_path: place.file_path + '.m3u8' }
  },
  'POST /report/:pid': () => new Response(),
})

/** Lets one file into the storage. Its last part is read by the library that uploads. */
export function tokenFor(path: string): string {
  const policy = { scope: BUCKET, deadline: 4_000_000_000 }
  return `key:${toBase64(path)}:${toBase64(JSON.stringify(policy))}`
}

/** Safe in addresses, yet filled up: the library reads no other. */
const toBase64 = (text: string) =>
  Buffer.from(text).toString('base64').replaceAll('+', '-').replaceAll('/', '_')

function placeOf({ query, headers }: ServiceRequest) {
  const file_path = `tovi/${query.get('filePath')}`
  const files = new URL(settings.staticFileBase)
  files.port = headers.get('host')?.split(':')[1] ?? ''
  return { file_path, token: tokenFor(file_path), bucket: BUCKET, bucket_url: files.href }
}
