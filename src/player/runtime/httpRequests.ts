// The two roads of a program's requests: the phone sends them itself, a page needs the proxy.
import { describeRequestFailure } from '#base/httpClient.ts'
import { isPlainObject, toJsonText, valueToText } from '#base/values.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { sendProxiedRequest } from './proxiedRequest.ts'

export interface HttpRequest {
  address: string
  method: string
  headers: Record<string, unknown>
  /** Requests without this member carry no body at all. */
  body?: unknown
}

export interface HttpOutcome {
  isSuccess: boolean
  /** That of the reply, or one of ours when none came. */
  status: number
  text: string
}

/** Refused before it was sent, or without an answer. */
const NO_ANSWER = 601
const OFFLINE = 602

export const failedOutcome = (failure: unknown, status = NO_ANSWER): HttpOutcome => ({
  isSuccess: false,
  status,
  text: String(failure) || 'request error',
})

/** Never rejects. */
export async function sendFromPage(request: HttpRequest): Promise<HttpOutcome> {
  try {
    const { status, text } = await sendProxiedRequest(request)
    const isSuccess = status >= 200 && status < 300
    if (!isSuccess) logFailure(request, { status })
    return { isSuccess, status, text }
  } catch (failure) {
    logFailure(request, { message: (failure as Error).message })
    if (navigator.onLine) return failedOutcome(failure)
    WidgetValidator.log({ type: 'error', messageId: 'httpOnWeakNetworkTips' })
    return failedOutcome('网络断开中', OFFLINE)
  }
}

/** Calls back once. */
export function sendFromShell(request: HttpRequest, done: (outcome: HttpOutcome) => void): void {
  const { address, method, body } = request
  const headers = Object.fromEntries(
    Object.entries(request.headers).map(([name, value]) => [name, valueToText(value)]),
  )
  const failed = (outcome: HttpOutcome) => {
    logFailure(request, outcome)
    done(outcome)
  }
  try {
    const client = shellPlugin('cordova.plugin.http')
    const options: Parameters<typeof client.sendRequest>[1] = { method, headers }
    if ('body' in request) {
      client.setDataSerializer('utf8')
      const isJson = isPlainObject(body) || Array.isArray(body)
      options.data = isJson ? toJsonText(body) : valueToText(body)
      const namesType = Object.keys(headers).some((name) => /^content-type$/i.test(name))
      if (isJson && !namesType) headers['Content-Type'] = 'application/json'
    }
    client.sendRequest(
      address,
      options,
      ({ status, data }) => done({ isSuccess: true, status, text: data }),
      ({ status, error }) => failed({ isSuccess: false, status, text: error }),
    )
  } catch (failure) {
    failed(failedOutcome(failure))
  }
}

/** Headers and query may hold the author's keys, and a reply the user's data. */
function logFailure(
  { address, method }: HttpRequest,
  { status, message = '' }: { status?: number; message?: string },
): void {
  const text = `http client ${method} error ${message}`.trim()
  console.error(
    describeRequestFailure({ message: text, response: { status }, config: { url: address } }),
  )
}
