// Lets a page ask other servers than its own: the works' HTTP client widgets send their requests here.
import type { IncomingMessage } from 'node:http'

import type { Connect } from 'vite'

const ADDRESS = /^\/http-widget-proxy\/(https?)@SEP@([^/?]+)(.*)$/i

/** They speak of the page and its user, or of this one connection. */
const OWN_HEADERS =
  /^(host|connection|keep-alive|transfer-encoding|content-length|accept-encoding|cookie|origin|referer|sec-.*)$/

export const httpWidgetProxy: Connect.NextHandleFunction = (request, response, next) => {
  const [, scheme, host, rest] = ADDRESS.exec(request.url ?? '') ?? []
  if (!host) return next()
  // Nobody else may reach the network through this machine.
  if (!/^(::1|(::ffff:)?127\..*)$/.test(request.socket.remoteAddress ?? '')) {
    response.writeHead(403).end()
    return
  }
  const isGone = new AbortController()
  response.once('close', () => isGone.abort())
  forward(request, `${scheme}://${toReachableHost(host)}${rest}`, isGone.signal)
    .then(async (reply) => {
      response.writeHead(reply.status, {
        'content-type': reply.headers.get('content-type') ?? 'text/plain',
      })
      response.end(Buffer.from(await reply.arrayBuffer()))
    })
    .catch((error: Error) => {
      if (response.headersSent) response.destroy()
      else response.writeHead(502).end(error.message)
    })
}

async function forward(request: IncomingMessage, address: string, signal: AbortSignal) {
  const chunks: Buffer[] = []
  for await (const chunk of request) chunks.push(chunk as Buffer)
  const headers = Object.entries(request.headers).filter(([name]) => !OWN_HEADERS.test(name))
  return fetch(address, {
    method: request.method,
    headers: headers as [string, string][],
    body: chunks.length ? Buffer.concat(chunks) : undefined,
    signal,
  })
}

/** Only browsers know that names ending in ".localhost" mean this machine. */
const toReachableHost = (host: string) => host.replace(/^([\w-]+\.)*localhost(?=:|$)/, '127.0.0.1')
