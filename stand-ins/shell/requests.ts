import type { HttpPlugin } from '#player/core/shellPlugins.ts'
import { BrowserWebSocketBridge } from '#player/device/extension/modules/browserWebSocketBridge.ts'

import { install, later } from './install.ts'

const cookies = new Map<string, string>()
const headersByHost = new Map<string, Record<string, string>>()
const running = new Map<string, AbortController>()
let requestCount = 0
let timeLimitSeconds = 60
let serializer = 'urlencoded'

const METHODS = ['get', 'put', 'post', 'patch', 'head', 'delete', 'options']

interface Request {
  method: string
  address: string
  parameters?: unknown
  body?: BodyInit
  headers?: Record<string, string>
}

/** Gives the request's id at once, and the answer later. */
function send(
  { method, address, parameters, body, headers }: Request,
  done?: (answer: object) => void,
  failed?: (failure: object) => void,
): string {
  const id = String(++requestCount)
  const abort = new AbortController()
  running.set(id, abort)
  setTimeout(() => abort.abort(), timeLimitSeconds * 1000)
  const url = new URL(address)
  for (const [name, value] of Object.entries(parameters ?? {})) url.searchParams.set(name, value)
  const allHeaders = { ...headersByHost.get('*'), ...headersByHost.get(url.hostname), ...headers }
  fetch(url, { method, headers: allHeaders, body, signal: abort.signal }).then(
    async (response) => {
      const text = await response.text()
      const answer = { status: response.status, url: response.url, headers: {} }
      if (response.ok) done?.({ ...answer, data: text })
      else failed?.({ ...answer, error: text })
    },
    (error: unknown) => failed?.({ status: -1, error: String(error) }),
  )
  return id
}

const sends =
  (method: string): HttpPlugin['post'] =>
  (address, data, headers, done, failed) =>
    send({ method, address, body: JSON.stringify(data), headers }, done, failed)

const asks =
  (method: string): HttpPlugin['get'] =>
  (address, parameters, headers, done, failed) =>
    send({ method, address, parameters, headers }, done, failed)

install('cordova.plugin.http', {
  setHeader: (host, name, value) =>
    void headersByHost.set(host, { ...headersByHost.get(host), [name]: value }),
  setDataSerializer: (name) => void (serializer = name),
  sendRequest(address, { method, headers, data }, done, failed) {
    // The shell is strict, and throws at once.
    if (!METHODS.includes(method.toLowerCase())) throw new Error(`unknown method ${method}`)
    const texts = [...Object.values(headers), ...(serializer === 'utf8' ? [data ?? ''] : [])]
    if (texts.some((text) => typeof text !== 'string')) throw new Error('texts only')
    const body = /^(get|head)$/i.test(method) ? undefined : data
    send(
      { method: method.toUpperCase(), address, headers, body },
      done as (answer: object) => void,
      failed as (answer: object) => void,
    )
  },
  setRequestTimeout: (seconds) => void (timeLimitSeconds = seconds),
  getCookieString: (address) => cookies.get(new URL(address).host) ?? '',
  setCookie: (address, cookie) => void cookies.set(new URL(address).host, cookie),
  clearCookies: () => cookies.clear(),
  removeCookies(address, done) {
    cookies.delete(new URL(address).host)
    if (done) later(done, undefined)
  },
  get: asks('GET'),
  head: asks('HEAD'),
  options: asks('OPTIONS'),
  post: sends('POST'),
  put: sends('PUT'),
  patch: sends('PATCH'),
  downloadFile: (address, parameters, headers, filePath, done, failed) =>
    send(
      { method: 'GET', address, parameters, headers },
      () => done?.({ nativeURL: filePath }),
      failed,
    ),
  uploadFile(address, parameters, headers, filePath, fieldName, done, failed) {
    const body = new FormData()
    for (const [name, value] of Object.entries(parameters ?? {})) body.set(name, value)
    body.set(fieldName, new Blob([filePath]))
    return send({ method: 'POST', address, body, headers }, done, failed)
  },
  abort: (id) => running.get(id as string)?.abort(),
})

install('CordovaWebsocketPlugin', BrowserWebSocketBridge)
