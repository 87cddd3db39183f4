import { captureException } from '@sentry/browser'
import { expect, test } from 'vitest'

import { setCrashReportUser, startCrashReports } from '#base/crashReports.ts'
import { settings } from '#base/settings.ts'
import { sendProxiedRequest } from '#player/runtime/proxiedRequest.ts'

import { startServices } from '../services.ts'

const services = await startServices()

test('a report tells nothing of the keys in addresses, and requests nothing of the reports', async () => {
  const site = new URL(settings.publicSiteAddress)
  settings.crashReportAddress = `${site.protocol}//${'a'.repeat(32)}@${site.host}/1`
  setCrashReportUser({ id: 5, name: '小满' })
  await startCrashReports()
  const address = `${site.origin}/pages/weather.json?city=SECRET`
  await sendProxiedRequest({ address, method: 'get', headers: {} })
  const { headers } = (await services.requests()).find(({ path }) => path.startsWith('/pages'))!
  expect(Object.keys(headers).join()).not.toMatch(/trace|baggage/)

  captureException(new Error('a crash'))
  const reports = async () =>
    (await services.requests()).filter(({ path }) => path === '/api/1/envelope/')
  await expect.poll(async () => JSON.stringify(await reports())).toContain('a crash')
  expect(JSON.stringify(await reports())).toContain('weather.json')
  expect(JSON.stringify(await reports())).toContain('小满')
  expect(JSON.stringify(await reports())).not.toContain('SECRET')
})
