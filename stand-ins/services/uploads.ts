import { tokenFor } from './cdn.ts'
import type { Handler, Service, ServiceRequest } from './server.ts'

/** The fields of a file in the storage's form, as the player's uploader sends them, and as the editor's. */
const FORMS = ['token,file,key', 'file,token,key,fname,crc32']

/** Takes files and serves them again: the player's token service, the storages and the file server in one. */
export const uploads: Service = () => {
  const files = new Map<string, Blob>()
  const startedFiles = new Map<string, BlobPart[]>()
  let count = 0

  const store = (key: string, file: Blob) => {
    files.set(key, file)
    return { hash: `size${file.size}`, key }
  }

  /** A large file comes in parts. Its name is written in Base64 here. */
  const forLargeFiles =
    (answer: (key: string, request: ServiceRequest) => unknown): Handler =>
    (request) => {
      const key = Buffer.from(request.names.key ?? '', 'base64url').toString()
      const isAllowed = request.headers.get('authorization') === `UpToken ${tokenFor(key)}`
      return isAllowed ? answer(key, request) : badToken()
    }

  return {
    'GET /otter/rumple/cdn/token/:count': ({ names, query }) => ({
      data: Array.from({ length: Number(names.count) }, () => {
        const folder = query.get('prefix')?.replace(/\/?$/, '/')
        const extension = query.get('type')?.replace(/.*\/|\+.*/g, '')
        const filename = `${folder}${++count}.${extension}`
        return { filename, token: `may store ${filename}` }
      }),
    }),
    'POST /': async ({ headers, body }) => {
      const form = await new Response(new Uint8Array(body), { headers }).formData()
      const [token, file, key] = ['token', 'file', 'key'].map((name) => form.get(name))
      if (
        !FORMS.includes([...form.keys()].join()) ||
        !(file instanceof File) ||
        typeof key !== 'string'
      ) {
        return Response.json({ error: `fields: ${FORMS.join(' or ')}` }, { status: 400 })
      }
      const isAllowed = token === `may store ${key}` || token === tokenFor(key)
      return isAllowed ? store(key, file) : badToken()
    },
    'POST /buckets/:bucket/objects/:key/uploads': forLargeFiles(() => {
      const uploadId = String(++count)
      startedFiles.set(uploadId, [])
      return { uploadId, expireAt: 4_000_000_000 }
    }),
    'PUT /buckets/:bucket/objects/:key/uploads/:id/:part': forLargeFiles((_, { names, body }) => {
      startedFiles.get(names.id!)![Number(names.part) - 1] = new Uint8Array(body)
      return { etag: `part${names.part}`, md5: '' }
    }),
    'POST /buckets/:bucket/objects/:key/uploads/:id': forLargeFiles((key, { names }) =>
      store(key, new Blob(startedFiles.get(names.id!))),
    ),
    // The second storage, for what the first one doesn't take.
    'POST /object-storage': async ({ headers, body }) => {
      const form = await new Response(new Uint8Array(body), { headers }).formData()
      const key = form.get('key') as string
      if (form.get('signature') !== tokenFor(key)) return badToken()
      store(key, form.get('file') as File)
      return new Response()
    },
    'GET /(?<key>tovi/.+)': ({ names }) => {
      const file = files.get(names.key ?? '')
      return file ? new Response(file) : new Response(null, { status: 404 })
    },
  }
}

const badToken = () => Response.json({ error: 'bad token' }, { status: 401 })
