import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import { settings } from '#base/settings.ts'

import { startServices } from '../../../services.ts'
import { openWork, runProgram, watchLog, widgetRecord } from '../../openWork.ts'

const services = await startServices()
const site = settings.publicSiteAddress

const id = 'HTTP_CLIENT_WIDGET_1'
const consoleTexts = vi.spyOn(console, 'error').mockImplementation(() => {})

/** Gives the one event that the program hears. */
async function ask(attributes: object, call: string): Promise<unknown[]> {
  const widget = widgetRecord({ id, attributes: { url: '', ...attributes } })
  openWork([widget])
  const heard = await runProgram(`
    return new Promise((resolve) => {
      Tovi.initializeHttpClient(${JSON.stringify({ [id]: widget })})
      Tovi.argsOnHttpClientSuccess('${id}', (...reply) => resolve(['success', ...reply]))
      Tovi.argsOnHttpClientError('${id}', (...reply) => resolve(['error', ...reply]))
      Tovi.${call}
    })`)
  return heard as unknown[]
}

// Also on a machine that is offline.
beforeEach(() => void vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true))

const lastRequest = async () => (await services.requests()).at(-1)!

test('a reply reaches the program as it was sent, and the request carries no cookies', async () => {
  document.cookie = 'XSRF-TOKEN=secret'
  onTestFinished(() => void (document.cookie = 'XSRF-TOKEN=; max-age=0'))
  const rows = [
    { key: 'Env', value: 'x' },
    { key: '', value: 'skipped' },
    { key: 'Env', value: '1' },
  ]
  const url = `${site.replace('tovi', 'TOVI')}/pages/weather.json`
  expect(
    await ask(
      { url, header: rows, params: [{ key: 'city', value: '杭州' }] },
      `httpClientSendRequest('${id}', 'get', 'dropped')`,
    ),
  ).toEqual(['success', 200, '{ "station": 58457000000000000001, "celsius": 23.0 }'])
  const { headers, query, body } = await lastRequest()
  expect(JSON.stringify(headers)).not.toContain('secret')
  expect([headers.env, headers.cookie, query, body]).toEqual([
    '1',
    undefined,
    new URLSearchParams({ city: '杭州' }).toString(),
    '',
  ])
})

test.each([
  [`'post', 'Ann'`, 'welcome Ann', 'application/x-www-form-urlencoded'],
  [`'post', ''`, 'welcome stored', 'application/x-www-form-urlencoded'],
  [`'post', { name: 'Ann' }`, 'welcome {"name":"Ann"}', 'application/json'],
  [`'POST', [1, 2]`, 'welcome [1,2]', 'application/json'],
])('a request with %s is answered %s', async (args, text, type) => {
  const attributes = { url: `${site}/pages/guests`, body: 'stored' }
  expect(await ask(attributes, `httpClientSendRequest('${id}', ${args})`)).toEqual([
    'success',
    200,
    text,
  ])
  expect((await lastRequest()).headers['content-type']).toContain(type)
})

test.each([
  ['application/json', `'hello'`, 'welcome hello'],
  ['application/x-www-form-urlencoded', `{ name: 'Ann Lee' }`, 'welcome name=Ann+Lee'],
])('a body of the type %s is sent as such: %s', async (type, body, text) => {
  const header = [{ key: 'Content-Type ', value: type }]
  const url = `${site}/pages/guests`
  expect(await ask({ url, header }, `httpClientSendRequest('${id}', 'post', ${body})`)).toEqual([
    'success',
    200,
    text,
  ])
  expect((await lastRequest()).headers['content-type']).toBe(type)
})

test('a request tells what the program had at the call', async () => {
  const call = `httpClientSendRequest('${id}', 'post', (window.guest = { n: 1 })); window.guest.n = 2`
  expect(await ask({ url: `${site}/pages/guests` }, call)).toEqual([
    'success',
    200,
    'welcome {"n":1}',
  ])
})

test('a header that can not be sent is an error', async () => {
  const header = [{ key: 'name', value: 'a小b' }]
  const url = `${site}/pages/guests`
  const event = await ask({ url, header }, `httpClientSendRequest('${id}', 'post', 'x')`)
  expect(event).toEqual(['error', 601, expect.stringContaining('TypeError')])
})

test.each([
  [`${site}/pages/city.txt?key=SECRET`, `'GET'`, ['success', 200, '杭州']],
  [`${site}/none?key=SECRET`, `'get'`, ['error', 404, '{"msg":"nobody answers GET /none"}']],
  ['http://api.tovi.localhost/login?key=SECRET', `'post'`, ['error', 601, '非法的请求链接']],
])('%s answers %s with %j, and no key gets into the console', async (url, method, event) => {
  const header = [{ key: 'Authorization', value: 'SECRET' }]
  expect(await ask({ url, header }, `httpClientSendRequest('${id}', ${method})`)).toEqual(event)
  expect(consoleTexts.mock.calls.join()).not.toContain('SECRET')
})

test.each(['get', 'post'])('a %s to an address that is none fails', async (method) => {
  const event = await ask({ url: '天气' }, `httpClientSendRequest('${id}', '${method}')`)
  expect(event).toEqual(['error', 601, expect.stringContaining('Invalid URL')])
})

test('a server that never answers and a lost network end in the event', async () => {
  const url = `${site}/pages/weather.json`
  const call = `sendHttpClientWithGetMethod('${id}', 'get')`
  await services.fail('GET /pages/weather.json', 'silence')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const silence = ask({ url }, call)
  await expect.poll(async () => (await lastRequest())?.path).toBe('/pages/weather.json')
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await silence).toEqual(['error', 601, expect.stringContaining('timeout')])
  vi.useRealTimers()

  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  vi.spyOn(window, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'))
  const log = watchLog()
  expect(await ask({ url }, call)).toEqual(['error', 602, '网络断开中'])
  expect(log).toMatchObject([{ type: 'error', message: '%{TOVI_player/httpOnWeakNetworkTips}' }])
  vi.restoreAllMocks()
})

test('the program changes address and headers, and a text that is no JSON changes nothing', async () => {
  const change = `
    setHttpClientUrl('new', '${site}/pages/weather.json')
    for (const text of ['{"env":"1"}', 'env: 2']) Tovi.setHttpClientHeader('new', text)
    Tovi.argsOnHttpClientSuccess('new', () => resolve([Tovi.getHttpClientUrl('new')]))
    Tovi.httpClientSendRequest('new', 'get')`
  expect(await ask({}, change)).toEqual([`${site}/pages/weather.json`])
  expect((await lastRequest()).headers.env).toBe('1')
})
