import { expect, test } from 'vitest'

import { environmentConfig } from '#base/settings.ts'

import { startServices } from '../services.ts'

const path = '/velamin/clouddb/currentTime'
const services = await startServices()

const ask = (signal?: AbortSignal) =>
  fetch(environmentConfig.serverHost + path, {
    credentials: 'include',
    headers: { env: '1', sign: 'X' },
    signal,
  })

test('a page of another origin reads a reply, with its cookies and the headers of a signed request', async () => {
  const { code, data } = await (await ask()).json()
  expect(code).toBe(200)
  expect(Math.abs(data - Date.now() / 1000)).toBeLessThan(10)
  expect(await services.requests()).toMatchObject([{ method: 'GET', path, headers: { sign: 'X' } }])
})

test('a planned failure meets one request, and the next one is answered again', async () => {
  await services.fail(`GET ${path}`, { status: 403, body: { msg: '签名错误', code: 40400100 } })
  const refused = await ask()
  expect([refused.status, await refused.json()]).toEqual([403, { msg: '签名错误', code: 40400100 }])

  await services.fail(`GET ${path}`, 'drop')
  await expect(ask()).rejects.toThrow('Failed to fetch')

  await services.fail(`GET ${path}`, 'silence')
  await expect(ask(AbortSignal.timeout(300))).rejects.toThrow('timed out')

  expect((await ask()).status).toBe(200)
})
