import type { AxiosResponse } from 'axios'
import { expect, test, vi } from 'vitest'

import { httpClient } from '#base/httpClient.ts'
import { settings } from '#base/settings.ts'
import { delay } from '#base/timing.ts'
import { signRequest } from '#services/requestSigning.ts'

import { startServices } from '../services.ts'

const CLOCK = 'GET /velamin/clouddb/currentTime'
const services = await startServices()

async function sha256(text: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return [...new Uint8Array(digest)].map((byte) => byte.toString(16).padStart(2, '0')).join('')
}

test('signatures are done in the order of the calls, however long each waits for the clock', async () => {
  const reply = { data: { code: 500 } }
  const ask = vi.spyOn(httpClient, 'get').mockResolvedValue(reply as AxiosResponse)
  ask.mockImplementationOnce(() => delay(50).then(() => reply as AxiosResponse))
  const signed: string[] = []
  await Promise.all(['a', 'b', 'c'].map((text) => signRequest(text).then(() => signed.push(text))))
  expect(signed).toEqual(['a', 'b', 'c'])
  ask.mockRestore()
})

test('requests are signed at the time of the service, which is asked for until it is known', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 1_000_000_500 })

  await services.fail(CLOCK, { status: 500 })
  await expect(signRequest('id=7')).rejects.toMatchObject({ response: { status: 500 } })

  await services.fail(CLOCK, { status: 200, body: { code: 500, msg: '' } })
  const digest = (await sha256(`${settings.signingKey}1000001id=7`)).toUpperCase()
  expect(await signRequest('id=7')).toEqual({ sign: digest, timestamp: 1_000_001 })

  await services.fail(CLOCK, { status: 200, body: { code: 200, data: 1_000_101 } })
  expect((await signRequest('')).timestamp).toBe(1_000_101)
  vi.setSystemTime(1_000_003_250)
  expect(await signRequest('姓名')).toEqual({
    sign: (await sha256(`${settings.signingKey}1000103姓名`)).toUpperCase(),
    timestamp: 1_000_103,
  })
  expect(await services.requests()).toHaveLength(3)
})
