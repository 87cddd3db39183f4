// Requests of the program to anybody's services. Each HTTP client widget keeps settings of its own.
import { isNativeShell } from '#base/platform.ts'
import { isAllowedRequestUrl } from '#base/urls.ts'
import { setOwn, toText, valueToText } from '#base/values.ts'
import { emits, registersFor } from '#player/core/eventPairs.ts'
import { getStore, type HttpClientSettings } from '#player/core/store.ts'
import type { WidgetRecord } from '#work/records.ts'

import {
  failedOutcome,
  sendFromPage,
  sendFromShell,
  type HttpOutcome,
  type HttpRequest,
} from '../httpRequests.ts'

export const argsOnHttpClientSuccess = registersFor('HTTP_CLIENT_SUCCESS')
export const emitHttpClientSuccess = emits<[status: number, data: string]>('HTTP_CLIENT_SUCCESS', 2)
export const argsOnHttpClientError = registersFor('HTTP_CLIENT_ERROR')
export const emitHttpClientError = emits<[status: number, error: string]>('HTTP_CLIENT_ERROR', 2)

export function initializeHttpClient(widgetMap: Record<string, WidgetRecord>): void {
  for (const { id, type, attributes } of Object.values(widgetMap)) {
    if (type !== 'HTTP_CLIENT_WIDGET') continue
    getStore()
      .getState()
      .httpClientMap.set(id, {
        url: attributes.url as string,
        body: attributes.body,
        header: keyValueListToObject(attributes.header),
        params: keyValueListToObject(attributes.params),
      })
  }
}

export const getHttpClientUrl = (id: string): string => getSettings(id)?.url || ''

export function setHttpClientUrl(id: string, url: unknown): void {
  changeSettings(id, { url: valueToText(url) })
}

/** Replaces all headers by those of a JSON text. */
export function setHttpClientHeader(id: string, text: unknown): void {
  let header: Record<string, unknown>
  try {
    header = JSON.parse(toText(text)) || {}
  } catch {
    // The browser's own words would quote the text, and with it the author's keys.
    return console.info('setHttpClientHeader error: the headers are no JSON')
  }
  changeSettings(id, { header })
}

/** Sends the parameters of the widget along, unless its address has a query already. */
export async function sendHttpClientWithGetMethod(id: string, method: string): Promise<void> {
  const settings = getSettings(id)
  if (!settings?.url) return
  let address = settings.url
  try {
    if (!new URL(address).search) address = appendQueryParams(address, settings.params)
  } catch (failure) {
    return report(id, failedOutcome(failure))
  }
  await send(id, { address, method, headers: settings.header })
}

/** Only the exact methods "get" and "delete" go without a body. */
export async function httpClientSendRequest(
  id: string,
  method: string,
  body?: unknown,
): Promise<void> {
  if (method === 'get' || method === 'delete') {
    void sendHttpClientWithGetMethod(id, method)
    return
  }
  const settings = getSettings(id)
  if (!settings?.url) return
  const { url: address, header: headers } = settings
  if (!isAllowedRequestUrl(address)) return report(id, failedOutcome('非法的请求链接'))
  await send(id, { address, method, headers, body: body || settings.body })
}

/** On the phone it doesn't wait for the reply. */
async function send(id: string, request: HttpRequest): Promise<void> {
  if (isNativeShell()) sendFromShell(request, (outcome) => report(id, outcome))
  else report(id, await sendFromPage(request))
}

const report = (id: string, { isSuccess, status, text }: HttpOutcome) =>
  isSuccess ? emitHttpClientSuccess(id, status, text) : emitHttpClientError(id, status, text)

const getSettings = (id: string) => getStore().getState().httpClientMap.get(id)

function changeSettings(id: string, changes: Partial<HttpClientSettings>): void {
  const settings = getSettings(id) ?? { url: '', body: '', header: {}, params: {} }
  getStore()
    .getState()
    .httpClientMap.set(id, { ...settings, ...changes })
}

/** Of rows with the same key the last one counts. */
function keyValueListToObject(rows: unknown): Record<string, unknown> {
  const result = {}
  for (const { key, value } of (rows ?? []) as { key?: string; value?: unknown }[]) {
    if (key) setOwn(result, key, value)
  }
  return result
}

/** As they are: what an address may not hold is up to the author. */
function appendQueryParams(address: string, params: object): string {
  const pairs = Object.entries(params).map(([name, value]) => `${name}=${valueToText(value)}`)
  if (!pairs.length) return address
  return address + (address.includes('?') ? '' : '?') + pairs.join('&')
}
