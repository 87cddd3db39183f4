// How the editor asks the maker's services for what belongs to works.
import { httpClient } from '#base/httpClient.ts'
import { environmentConfig } from '#base/settings.ts'
import { cloudAddress, type CloudResponse, readReply, UNEXPLAINED } from '#services/cloudReplies.ts'

export const LIMIT_MS = 20_000
/** For requests that carry a whole work over a slow line. */
export const WHOLE_WORK_LIMIT_MS = 120_000

export const serviceAddress = (path: string): string => cloudAddress(environmentConfig, path)

/** Ends one request whose answer got lost: others stand in line behind it. */
export function timeLimit(limitMs: number): AbortSignal {
  const stopping = new AbortController()
  setTimeout(() => stopping.abort(), limitMs)
  return stopping.signal
}

/** Reads the reply whatever its status, and tells the user nothing of a dead network. */
export async function fetchReply<Data>(
  path: string,
  options: RequestInit = {},
  limitMs = LIMIT_MS,
): Promise<CloudResponse<Data>> {
  const reply = await fetch(serviceAddress(path), {
    mode: 'cors',
    credentials: 'include',
    signal: timeLimit(limitMs),
    ...options,
  })
  return readReply({ data: await reply.json() })
}

/** The failure of a request that the service refused, in the service's own words. */
export const refusal = ({ msg }: Partial<CloudResponse>): Error => new Error(msg || UNEXPLAINED)

/** A big file may take its time on a slow line, as long as more comes. */
export async function downloadFile<Data>(
  address: string,
  responseType: 'json' | 'blob',
): Promise<Data> {
  const stopping = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const onDownloadProgress = () => {
    clearTimeout(timer)
    timer = setTimeout(() => stopping.abort(), LIMIT_MS)
  }
  onDownloadProgress()
  try {
    const { signal } = stopping
    const options = { withCredentials: false, timeout: 0, responseType, signal, onDownloadProgress }
    return (await httpClient.get<Data>(address, options)).data
  } finally {
    clearTimeout(timer)
  }
}
