import { expect, test, vi } from 'vitest'

import { settings } from '#base/settings.ts'

import '../../inShell.ts'
import { startServices } from '../../../services.ts'
import { openWork, runProgram, widgetRecord } from '../../openWork.ts'

const services = await startServices()
const site = settings.publicSiteAddress
vi.spyOn(console, 'error').mockImplementation(() => {})

const id = 'HTTP_CLIENT_WIDGET_1'
openWork([widgetRecord({ id })])

const ask = (url: string, headers: object, call: string) =>
  runProgram(`
    return new Promise((resolve) => {
      Tovi.setHttpClientUrl('${id}', '${url}')
      Tovi.setHttpClientHeader('${id}', '${JSON.stringify(headers)}')
      Tovi.argsOnHttpClientSuccess('${id}', (...reply) => resolve(['success', ...reply]))
      Tovi.argsOnHttpClientError('${id}', (...reply) => resolve(['error', ...reply]))
      Tovi.httpClientSendRequest('${id}', ${call})
    })`)

test.each([
  [`'post', { name: 'Ann' }`, 'welcome {"name":"Ann"}', 'application/json'],
  [`'post', 12`, 'welcome 12', 'text/plain;charset=UTF-8'],
])('the phone itself sends a request with %s', async (args, text, type) => {
  expect(await ask(`${site}/pages/guests`, { env: 1 }, args)).toEqual(['success', 200, text])
  const { headers } = (await services.requests()).at(-1)!
  expect([headers.env, headers['content-type']]).toEqual(['1', type])
})

test.each([
  ['/pages/none', `'get'`, 404, 'nobody answers'],
  ['/pages/guests', `'walk', 'x'`, 601, 'unknown method walk'],
])('%s with %s ends in the error %d', async (path, args, status, text) => {
  const event = await ask(site + path, {}, args)
  expect(event).toEqual(['error', status, expect.stringContaining(text)])
})
