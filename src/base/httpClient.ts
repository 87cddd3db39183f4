// The clients for requests to our services. The library behind them is loaded with the first request:
// an app that asks nobody doesn't pay for it.
import type { AxiosInstance, AxiosRequestConfig, AxiosResponse } from 'axios'

import { readStoredLanguage, getMessage } from './messages.ts'

type Options = Omit<AxiosRequestConfig, 'url' | 'method' | 'data'>

/**
 * A request ends after 20 s and carries cookies to other hosts, unless its own options say otherwise.
 * It rejects for every error status; a failure holds the request's headers, so never log it whole:
 * describeRequestFailure.
 */
export const httpClient = createHttpClient(20_000, (failure) => {
  if (!(failure as { response?: unknown }).response && isNetworkDead()) {
    showWeakNetwork(getMessage(readStoredLanguage(), 'request.weakNetworkTips') ?? '')
  }
})

/** Another client with its own time limit; it tells the user nothing of a dead network. */
export function createHttpClient(timeLimitMs: number, onFailure?: (failure: unknown) => void) {
  const request = async <T = unknown>(config: AxiosRequestConfig): Promise<AxiosResponse<T>> => {
    try {
      const axios = await loadAxios()
      return await axios.request<T>({ timeout: timeLimitMs, withCredentials: true, ...config })
    } catch (failure) {
      onFailure?.(failure)
      throw failure
    }
  }
  return {
    request,
    get: <T = unknown>(url: string, options?: Options) => request<T>({ ...options, url }),
    delete: <T = unknown>(url: string, options?: Options) =>
      request<T>({ ...options, url, method: 'delete' }),
    post: <T = unknown>(url: string, data?: unknown, options?: Options) =>
      request<T>({ ...options, url, method: 'post', data }),
    put: <T = unknown>(url: string, data?: unknown, options?: Options) =>
      request<T>({ ...options, url, method: 'put', data }),
  }
}

/** What may be written to a console about a failed request: nothing that could hold a key. */
export function describeRequestFailure(failure: unknown): string {
  const { message, code, response, config } = failure as Partial<{
    message: string
    code: string
    response: AxiosResponse
    config: AxiosRequestConfig
  }>
  const address = config?.url?.split(/[?#]/)[0]?.replace(/\/\/[^/]*@/, '//')
  return [message ?? 'request failed', response?.status, code, address].filter(Boolean).join(' ')
}

/** Called with the text to show when a request fails because there is no network. */
export function onWeakNetwork(show: (message: string) => void): void {
  showWeakNetwork = show
}

let showWeakNetwork: (message: string) => void = () => {}

let axios: Promise<AxiosInstance> | undefined

function loadAxios(): Promise<AxiosInstance> {
  axios ??= import('axios').then(({ default: library }) => library.create())
  return axios.catch((error: unknown) => {
    axios = undefined
    console.error(error)
    // The same error as the library's own when there is no network.
    throw new Error('Network Error')
  })
}

function isNetworkDead(): boolean {
  const { onLine, connection } = navigator as Navigator & { connection?: { rtt?: number } }
  return !onLine || connection?.rtt === 0
}
