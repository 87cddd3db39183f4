import { once } from 'node:events'
import { createServer, type RequestListener, type ServerResponse } from 'node:http'
import type { AddressInfo } from 'node:net'

import { expect, onTestFinished, test } from 'vitest'

import { httpWidgetProxy } from '../../stand-ins/httpWidgetProxy.ts'

async function serve(answer: RequestListener): Promise<string> {
  const server = createServer(answer).listen(0, '127.0.0.1')
  onTestFinished(() => void server.close())
  await once(server, 'listening')
  return `127.0.0.1:${(server.address() as AddressInfo).port}`
}

/** Asks a website by way of the proxy. Gives the answer, and the website's own end of it. */
async function ask(write: (response: ServerResponse) => void) {
  let sent!: ServerResponse
  const website = await serve((_, response) => write((sent = response)))
  const proxy = await serve((request, response) => httpWidgetProxy(request, response, () => {}))
  const answer = await fetch(`http://${proxy}/http-widget-proxy/http@SEP@${website}`)
  return { answer, sent }
}

test('an answer without end is passed on as it comes, until its reader goes away', async () => {
  const { answer, sent } = await ask((response) => response.write('endless'))
  const reader = answer.body!.getReader()
  expect(new TextDecoder().decode((await reader.read()).value)).toBe('endless')
  const closed = once(sent, 'close')
  await reader.cancel()
  await closed
})

test('an address that is no website gives an error, and not our own page', async () => {
  const proxy = await serve((request, response) =>
    httpWidgetProxy(request, response, () => response.end('our own page')),
  )
  const answer = await fetch(`http://${proxy}/http-widget-proxy/ftp@SEP@files.example/a`)
  expect(answer.ok).toBe(false)
})

test('an answer that breaks off never looks whole', async () => {
  const { answer, sent } = await ask((response) => response.write('half'))
  const text = answer.text()
  sent.destroy()
  await expect(text).rejects.toThrow('terminated')
})

test.each([
  ['the machine itself, by its address in the network', '10.0.0.1', 200],
  ['another machine', '10.0.0.2', 403],
])('%s, from %s, gets %d', async (_, remoteAddress, status) => {
  const website = await serve((_request, response) => response.end())
  const proxy = await serve((request, response) => {
    Object.defineProperties(request.socket, {
      localAddress: { value: '10.0.0.1' },
      remoteAddress: { value: remoteAddress },
    })
    httpWidgetProxy(request, response, () => {})
  })
  const answer = await fetch(`http://${proxy}/http-widget-proxy/http@SEP@${website}`)
  expect(answer.status).toBe(status)
})
