import { httpClient } from '#base/httpClient.ts'
import { isOwnServiceHost } from '#base/urls.ts'

import type { HttpRequest } from './httpRequests.ts'

export interface HttpReply {
  status: number
  /** The body exactly as it was sent. */
  text: string
}

/** Reaches any server by way of the page's own origin. Rejects only when no reply comes. */
export async function sendProxiedRequest(request: HttpRequest): Promise<HttpReply> {
  const { address, method, headers, body } = request
  const response = await httpClient.request<ArrayBuffer>({
    method,
    headers: { ...headers } as Record<string, string>,
    url: isOwnServiceHost(new URL(address).host) ? address : toProxyAddress(address),
    // The browser refuses these two with any body.
    data: /^(get|head)$/i.test(method) ? undefined : body,
    // The proxy lies on the page's own origin, to which the other adapter always sends the cookies.
    adapter: 'fetch',
    withCredentials: false,
    responseType: 'arraybuffer',
    validateStatus: null,
  })
  return {
    status: response.status,
    text: decode(response.data, String(response.headers['content-type'])),
  }
}

/** Made from the text itself: a parsed address has lost capitals and the usual port. */
const toProxyAddress = (address: string) =>
  address.replace(
    /^\s*([a-z][a-z\d+.-]*):\/\//i,
    (_, scheme: string) => `${window.location.origin}/http-widget-proxy/${scheme}@SEP@`,
  )

function decode(bytes: ArrayBuffer, contentType: string): string {
  const charset = /charset="?([^\s;"]+)/i.exec(contentType)?.[1]
  try {
    return new TextDecoder(charset).decode(bytes)
  } catch {
    // Nobody knows a charset of this name.
    return new TextDecoder().decode(bytes)
  }
}
