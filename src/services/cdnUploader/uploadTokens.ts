// A token lets one file into the storage, under one name.
import { getUploadEnvironment } from './uploadEnvironment.ts'
import { xhrRequest } from './xhrRequest.ts'

export type UploadType = 'normal' | 'transcode' | 'slice'

/** The service wants these in this order. */
export interface UploadTokenQuery {
  projectName: string
  filePaths: string
  filePath: string
  tokensCount: number
  fileSign: string
  insertOnly: boolean
  persistentOption: string | undefined
}

export interface UploadPlace {
  token: string
  /** The name that the file gets in the storage; its address is `bucket_url` and this. */
  file_path: string
  bucket: string
  bucket_url: string
  /** Where the storage puts what it makes of a video. */
  transcode_path: string
  m3u8_file_path: string
}

interface FallbackUploadPlace extends UploadPlace {
  upload_url: string
  access_key: string
  policy: string
}

const PATHS: Record<UploadType, string> = {
  normal: '/cdn/qi-niu/tokens/uploading',
  transcode: '/cdn/qi-niu/tokens/videos/transcoding',
  slice: '/cdn/qi-niu/tokens/videos',
}

const TIME_LIMIT_MS = 20_000

export async function requestUploadToken(
  type: UploadType,
  query: UploadTokenQuery,
  authToken: string | undefined,
): Promise<UploadPlace> {
  const answer = await ask(PATHS[type], { ...query, cdnName: 'qiniu' }, authToken)
  return { ...NOWHERE, ...(type === 'normal' ? withFirstToken(answer) : answer) }
}

export async function requestFallbackUploadToken(
  query: UploadTokenQuery,
  authToken: string | undefined,
): Promise<FallbackUploadPlace> {
  const answer = await ask(PATHS.normal, { ...query, cdnName: 'aliyun' }, authToken)
  return { ...NOWHERE, upload_url: '', access_key: '', policy: '', ...withFirstToken(answer) }
}

const NOWHERE: UploadPlace = {
  token: '',
  file_path: '',
  bucket: '',
  bucket_url: '',
  transcode_path: '',
  m3u8_file_path: '',
}

type Answer = Partial<FallbackUploadPlace> & { tokens?: Partial<FallbackUploadPlace>[] }

function withFirstToken(answer: Answer): Answer {
  const [token] = answer.tokens ?? []
  if (!token) throw new Error('the token service gave no token')
  return { ...answer, ...token }
}

function ask(path: string, query: object, authToken: string | undefined): Promise<Answer> {
  const words = Object.entries(query)
    .filter(([, value]) => value !== undefined)
    .map(([name, value]) => `${name}=${encodeURIComponent(String(value))}`)
  return xhrRequest(`${getUploadEnvironment().api}${path}?${words.join('&')}`, {
    headers: authToken === undefined ? {} : { Authorization: authToken },
    timeout: TIME_LIMIT_MS,
    withCredentials: true,
  })
}
