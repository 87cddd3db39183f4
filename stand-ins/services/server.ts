// Stands in for the maker's services: a server on this machine for all of them, whatever their host
// names. Each service is a file beside this one.
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'
import { setTimeout as sleep } from 'node:timers/promises'

import { Server as SocketServer } from 'socket.io'

import { shownText, storedText } from './addresses.ts'
import { isFromOwnPage, MAX_BYTES, readBody } from './incoming.ts'
import { openStorage, type Storage } from './storage.ts'
import { createTrials, type Trials } from './trials.ts'

export type Service = (means: ServiceMeans) => Record<string, Handler>

interface ServiceMeans {
  storage: Storage
  /** Some services talk over sockets, too. */
  roomSockets: SocketServer
  coEditSockets: SocketServer
}

/** What a handler gives goes out as JSON with status 200, unless it is a whole response. */
export type Handler = (request: ServiceRequest) => unknown

export interface ServiceRequest {
  method: string
  path: string
  /** The parts that the route names: "/dict/:id" gives `id`. */
  names: Record<string, string>
  query: URLSearchParams
  headers: Headers
  body: Buffer
  json: () => unknown
}

/** The forms of every reply of the cloud services. */
export const accept = (data: unknown) => ({ code: 200, msg: '', data })
export const done = (data: unknown = null) => ({ ...accept(data), success: true })
export const refuse = (code: number, msg: string) => ({ code, msg })

export interface Ports {
  port: number
  socketPort: number
  coEditPort: number
}

export interface Services extends Trials {
  ports: Ports
  stop: () => Promise<void>
}

export interface ServiceOptions extends Partial<Ports> {
  /** Where the data is kept. Without it nothing outlives the server, and tests see what comes. */
  folder?: string | undefined
  /** Whether others in the network reach the services, too. */
  isOpen?: boolean
}

/** On free ports where none is given. */
export async function startServices(
  services: Service[],
  { port = 0, socketPort = 0, coEditPort = 0, folder, isOpen = false }: ServiceOptions = {},
): Promise<Services> {
  const roomServer = createServer()
  const coEditServer = createServer()
  const socketOptions = {
    transports: ['websocket' as const],
    maxHttpBufferSize: MAX_BYTES,
    // A line may break without a word: both ends notice it 20 s after the next sign of life was due.
    pingInterval: 5000,
    allowRequest: ({ headers }: IncomingMessage, decide: (_: null, isAllowed: boolean) => void) =>
      decide(null, isFromOwnPage(headers)),
  }
  const roomSockets = new SocketServer(roomServer, { ...socketOptions, path: '/velamin' })
  const coEditSockets = new SocketServer(coEditServer, {
    ...socketOptions,
    path: '/collaborate',
    // On a slow line a large work would hold up the signs of life until the connection counts as broken.
    perMessageDeflate: true,
  })
  const storage = openStorage(folder)
  const routes = services.flatMap((service) =>
    Object.entries(service({ storage, roomSockets, coEditSockets })).map(toRoute),
  )
  const { requests, fail, meet, watch } = createTrials(!folder)
  for (const sockets of [roomSockets, coEditSockets]) sockets.on('connection', watch)

  const server = createServer((incoming, outgoing) => {
    if (!isFromOwnPage(incoming.headers)) return void outgoing.writeHead(403).end()
    answer(incoming)
      .then((response) => response && send(response, incoming, outgoing))
      .catch((error: unknown) => {
        console.error(error)
        if (outgoing.headersSent) outgoing.destroy()
        else outgoing.writeHead(500).end()
      })
  })

  async function answer(incoming: IncomingMessage): Promise<Response | undefined> {
    const request = await read(incoming)
    if (!request) return new Response(null, { status: 413 })
    const { method, path, query, headers, body } = request
    if (method === 'OPTIONS') return new Response(null, { status: 204 })
    const failure = meet(method, path, () => ({
      query: query.toString(),
      headers: Object.fromEntries(headers),
      body: body.toString(),
    }))
    if (failure) {
      if (failure === 'silence') return undefined
      if (failure === 'drop') return void incoming.socket.destroy()
      if ('status' in failure) return Response.json(failure.body ?? {}, failure)
      await sleep(failure.delayMs)
    }

    for (const { method: wanted, pattern, handle } of routes) {
      const match = wanted === method && pattern.exec(path)
      if (!match) continue
      const names = readNames({ ...match.groups })
      if (!names) break
      const result = await handle({ ...request, names })
      return result instanceof Response ? result : Response.json(result, { headers: FOR_NOW })
    }
    return Response.json({ msg: `nobody answers ${method} ${path}` }, { status: 404 })
  }

  // Chromium asks again by itself when a connection drops that served a request before.
  server.maxRequestsPerSocket = 1
  const servers = [server, roomServer, coEditServer] as const
  try {
    const host = isOpen ? undefined : '127.0.0.1'
    await listen(server, port, host)
    await listen(roomServer, socketPort, host)
    await listen(coEditServer, coEditPort, host)
  } catch (error) {
    for (const one of servers) one.close()
    await storage.close()
    throw error
  }
  return {
    ports: {
      port: portOf(server),
      socketPort: portOf(roomServer),
      coEditPort: portOf(coEditServer),
    },
    requests,
    fail,
    async stop() {
      const closed = new Promise((resolve) => server.close(resolve))
      server.closeAllConnections()
      await Promise.all([closed, roomSockets.close(), coEditSockets.close()])
      await storage.close()
    },
  }
}

async function listen(server: Server, port: number, host: string | undefined): Promise<void> {
  await new Promise<void>((resolve, reject) => {
    server.once('error', reject).listen(port, host, resolve)
  })
  // A test that breaks off doesn't keep the process.
  server.unref()
}

/** Else the browser's button "back" brings old answers back, and with them an old version of a work. */
const FOR_NOW = { 'cache-control': 'no-store' }

const portOf = (server: Server) => (server.address() as AddressInfo).port

function toRoute([route, handle]: [string, Handler]) {
  const [method, path] = route.split(' ') as [string, string]
  const pattern = path.replace(/:(\w+)/g, '(?<$1>[^/]+)')
  return { method, pattern: new RegExp(`^${pattern}$`), handle }
}

/** Nothing when a name leads out of its folder. */
function readNames(groups: Record<string, string>): Record<string, string> | undefined {
  const names = Object.entries(groups).map(([name, part]) => [name, decodeURIComponent(part)])
  const isPath = Object.values(groups).some((part) => /%(2f|5c)/i.test(part))
  return isPath ? undefined : Object.fromEntries(names)
}

async function read(incoming: IncomingMessage): Promise<ServiceRequest | undefined> {
  const body = await readBody(incoming)
  if (!body) return undefined
  const { pathname, searchParams } = new URL(incoming.url ?? '/', 'http://localhost')
  return {
    method: incoming.method ?? 'GET',
    path: pathname,
    names: {},
    query: searchParams,
    headers: new Headers(incoming.headers as Record<string, string>),
    body,
    json: () => JSON.parse(storedText(body.toString(), incoming.headers.host)) as unknown,
  }
}

/** Pages of other origins may read the reply, with their cookies: so it names their exact origin. */
async function send(response: Response, incoming: IncomingMessage, outgoing: ServerResponse) {
  outgoing.writeHead(response.status, {
    ...Object.fromEntries(response.headers),
    ...(incoming.headers.origin && {
      'access-control-allow-origin': incoming.headers.origin,
      'access-control-allow-credentials': 'true',
      'access-control-allow-methods': 'GET, POST, PUT, DELETE',
      'access-control-allow-headers':
        'content-type, content-md5, authorization, env, sign, timestamp, x-velamin-authorization, x-zentari-mobile-requested',
      'access-control-expose-headers': 'x-log, x-reqid',
      vary: 'origin',
    }),
  })
  const content = Buffer.from(await response.arrayBuffer())
  const isJson = response.headers.get('content-type')?.includes('json')
  outgoing.end(isJson ? shownText(content.toString(), incoming.headers.host) : content)
}
