import { isOwnServiceHost } from '#base/urls.ts'
import { isPlainObject, toJsonText, valueToText } from '#base/values.ts'

import type { HttpRequest } from './httpRequests.ts'

const TIME_LIMIT_MS = 20_000
const FORM = 'application/x-www-form-urlencoded'

interface HttpReply {
  status: number
  /** The body exactly as it was sent. */
  text: string
}

/** Reaches any server by way of the page's own origin. Rejects only when no reply comes. */
export async function sendProxiedRequest(request: HttpRequest): Promise<HttpReply> {
  const { address } = request
  const url = isOwnServiceHost(new URL(address).host) ? address : toProxyAddress(address)
  const limit = new AbortController()
  const timer = setTimeout(() => limit.abort(), TIME_LIMIT_MS)
  try {
    const response = await fetch(url, {
      ...writeOut(request),
      // The proxy lies on the page's own origin, whose cookies are nobody else's business.
      credentials: 'omit',
      signal: limit.signal,
    })
    const bytes = await response.arrayBuffer()
    const text = decode(bytes, response.headers.get('content-type') ?? '')
    return { status: response.status, text }
  } catch (failure) {
    throw limit.signal.aborted ? new Error(`timeout of ${TIME_LIMIT_MS}ms exceeded`) : failure
  } finally {
    clearTimeout(timer)
  }
}

/** Made from the text itself: a parsed address has lost capitals and the usual port. */
const toProxyAddress = (address: string) =>
  address.replace(
    /^\s*([a-z][a-z\d+.-]*):\/\//i,
    (_, scheme: string) => `${window.location.origin}/http-widget-proxy/${scheme}@SEP@`,
  )

/** At the call, for the program may change its lists and dictionaries. Throws for a header that can't be sent. */
function writeOut({ method, headers: given, body }: HttpRequest): RequestInit {
  const headers = new Headers()
  for (const [name, value] of Object.entries(given)) headers.set(name.trim(), valueToText(value))
  const written = { method: method.toUpperCase(), headers }
  // The browser refuses these two with any body.
  if (body === undefined || /^(get|head)$/i.test(method)) return written
  const isJson = isPlainObject(body) || Array.isArray(body)
  const type = headers.get('content-type') ?? (isJson ? 'application/json' : FORM)
  headers.set('content-type', type)
  if (!isJson) return { ...written, body: valueToText(body) }
  const isForm = type.includes(FORM) && isPlainObject(body)
  return { ...written, body: isForm ? writeForm(body) : toJsonText(body) }
}

const writeForm = (fields: object): string =>
  new URLSearchParams(
    Object.entries(fields).map(([name, value]) => [name, valueToText(value)]),
  ).toString()

function decode(bytes: ArrayBuffer, contentType: string): string {
  const charset = /charset="?([^\s;"]+)/i.exec(contentType)?.[1]
  try {
    return new TextDecoder(charset).decode(bytes)
  } catch {
    // Nobody knows a charset of this name.
    return new TextDecoder().decode(bytes)
  }
}
