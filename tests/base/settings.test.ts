import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => {
  vi.unstubAllGlobals()
  vi.unstubAllEnvs()
})

async function loadOn(host: string, pageName?: string) {
  const meta = pageName === undefined ? null : { getAttribute: () => pageName }
  vi.stubGlobal('document', { querySelector: () => meta })
  vi.stubGlobal('location', { hostname: host })
  vi.resetModules()
  return import('#base/settings.ts')
}

test.each([
  ['example.com', 'staging', 'staging', 'staging'],
  ['test.example.com', 'pressure', 'test', 'test'],
  ['test.example.com', 'qa', 'prod', 'prod'],
  ['test.example.com', 'Staging', 'prod', 'prod'],
  ['localhost', '__ENVIRONMENT__', 'dev', 'dev'],
  ['press-2.example.com', 'undefined', 'test', 'test'],
  ['developers.example.com', '', 'dev', 'dev'],
  ['10.0.0.7', undefined, 'dev', 'prod'],
  ['example.com', undefined, 'prod', 'prod'],
])('a page on %s that names itself %s uses %s, its player %s', async (host, name, env, player) => {
  const { environmentConfig, playerEnvironmentConfig } = await loadOn(host, name)
  expect([environmentConfig.env, playerEnvironmentConfig.env]).toEqual([env, player])
})

test('every service address carries the prefix of its environment', async () => {
  vi.stubEnv('VITE_SERVER_HOST', 'https://api.example.com')
  vi.stubEnv('VITE_SOCKET_HOST', 'https://rooms.example.com')
  const { environmentConfig, playerEnvironmentConfig, roomSocketAddress } = await loadOn('staging')
  expect(environmentConfig.serverHost).toBe('https://staging-api.example.com')
  expect(playerEnvironmentConfig.serverHost).toBe('https://staging-api.example.com')
  expect(roomSocketAddress()).toBe('https://staging-rooms.example.com:9090')
})

test('a page that came over the network finds the services on the machine that it came from', async () => {
  vi.stubEnv('VITE_SOCKET_HOST', 'http://192.168.1.5:8787')
  const { environmentConfig, roomSocketAddress, settings } = await loadOn('10.0.0.7')
  expect(environmentConfig).toMatchObject({
    serverHost: 'http://10.0.0.7:8787',
    oTSocketHost: 'ws://10.0.0.7:8098',
  })
  expect(settings.defaultCoverAddress).toMatch('http://10.0.0.7:8787/')
  // Whatever is stored outlives that address.
  expect(settings.lastingFileBase).toBe('http://files.tovi.localhost:8787/')
  expect(roomSocketAddress()).toBe('http://192.168.1.5:9090')
})
