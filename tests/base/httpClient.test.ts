import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'

import { fetchBlob } from '#base/files.ts'
import { describeRequestFailure, httpClient, onWeakNetwork } from '#base/httpClient.ts'

const server = createServer((request, response) => {
  response.statusCode = request.url?.startsWith('/error') ? 500 : 200
  if (request.url !== '/silence') response.end(JSON.stringify({ method: request.method }))
})
const tips = vi.fn<(message: string) => void>()
let address: string

beforeAll(async () => {
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`
  onWeakNetwork(tips)
})

beforeEach(() => tips.mockClear())

afterAll(() => {
  server.closeAllConnections()
  server.close()
})

const lose = (network: object) => vi.stubGlobal('navigator', { onLine: true, ...network })

test('answers come with their data, error answers reject without a tip', async () => {
  lose({ onLine: false })
  expect((await httpClient.get(address)).data).toEqual({ method: 'GET' })
  expect((await httpClient.put(address, { a: 1 })).data).toEqual({ method: 'PUT' })
  await expect(httpClient.post(address + '/error')).rejects.toMatchObject({
    response: { status: 500 },
  })
  expect(tips).not.toHaveBeenCalled()
  await expect(fetchBlob(address + '/error')).rejects.toThrow('500')
})

test.each([
  ['offline', { onLine: false }, 1],
  ['on a dead connection', { connection: { rtt: 0 } }, 1],
  ['on a living connection', { connection: { rtt: 50 } }, 0],
  ['without an estimate', {}, 0],
])(
  'a request without an answer %s rejects, and the user is told %d times',
  async (_, net, count) => {
    lose(net)
    const silence = httpClient.get(address + '/silence', { timeout: 20 })
    await expect(silence).rejects.toThrow('timeout')
    expect(tips.mock.calls).toEqual(Array(count).fill(['当前网络不佳，请检查网络后重试']))
  },
)

test('what is written about a failure holds neither headers nor query', async () => {
  const headers = { authorization: 'secret' }
  const failure: unknown = await httpClient
    .get(address + '/error?sign=secret', { headers })
    .catch((error) => error)
  expect(describeRequestFailure(failure)).toBe(
    `Request failed with status code 500 500 ERR_BAD_RESPONSE ${address}/error`,
  )
})
