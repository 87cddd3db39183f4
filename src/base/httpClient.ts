// The one client for requests to our services. The library behind it is loaded with the first of
// them: an app that asks nobody doesn't pay for it.
import type { AxiosInstance, AxiosRequestConfig, AxiosResponse } from 'axios'

import { getEditorLanguage, getMessage } from './messages.ts'

const TIME_LIMIT_MS = 20_000

type Options = Omit<AxiosRequestConfig, 'url' | 'method' | 'data'>

/**
 * A request ends after 20 s and carries cookies to other hosts, unless its own options say otherwise.
 * It rejects for every error status; a failure holds the request's headers, so never log it whole:
 * describeRequestFailure.
 */
export const httpClient = {
  request,
  get: <T = unknown>(url: string, options?: Options) => request<T>({ ...options, url }),
  delete: <T = unknown>(url: string, options?: Options) =>
    request<T>({ ...options, url, method: 'delete' }),
  post: <T = unknown>(url: string, data?: unknown, options?: Options) =>
    request<T>({ ...options, url, method: 'post', data }),
  put: <T = unknown>(url: string, data?: unknown, options?: Options) =>
    request<T>({ ...options, url, method: 'put', data }),
}

/** What may be written to a console about a failed request: no headers, and no query of the address. */
export function describeRequestFailure(failure: unknown): string {
  const { message, code, response, config } = failure as Partial<{
    message: string
    code: string
    response: AxiosResponse
    config: AxiosRequestConfig
  }>
  return [message ?? 'request failed', response?.status, code, config?.url?.split('?')[0]]
    .filter(Boolean)
    .join(' ')
}

/** Called with the text to show when a request fails because there is no network. */
export function onWeakNetwork(show: (message: string) => void): void {
  showWeakNetwork = show
}

let showWeakNetwork: (message: string) => void = () => {}

let client: Promise<AxiosInstance> | undefined

async function request<T = unknown>(config: AxiosRequestConfig): Promise<AxiosResponse<T>> {
  try {
    client ??= import('axios').then(({ default: axios }) =>
      axios.create({ timeout: TIME_LIMIT_MS, withCredentials: true }),
    )
    const instance = await client.catch((error) => {
      client = undefined
      throw error
    })
    return await instance.request<T>(config)
  } catch (failure) {
    if (!(failure as { response?: unknown }).response && isNetworkDead()) {
      showWeakNetwork(getMessage(getEditorLanguage(), 'request.weakNetworkTips') ?? '')
    }
    throw failure
  }
}

function isNetworkDead(): boolean {
  const { onLine, connection } = navigator as Navigator & { connection?: { rtt?: number } }
  return !onLine || connection?.rtt === 0
}
