import { expect, test, vi } from 'vitest'

import { findNetworkOrigin } from '../../tools/networkOrigin.ts'

vi.mock('../../tools/wayOut.ts', () => ({ findWayOut: () => Promise.resolve('192.168.1.5') }))

const DOCKER = 'http://172.17.0.1:4173'
const AT_HOME = 'http://192.168.1.5:4173'
const BEFORE = 'http://10.0.0.7:4173'

test.each([
  ['on this machine itself', [DOCKER, AT_HOME], 'localhost:4173', AT_HOME],
  ['over one of several networks', [DOCKER, AT_HOME], '172.17.0.1:4173', DOCKER],
  ['after the machine has moved', [BEFORE], 'localhost:4173', AT_HOME],
  ['on a machine that had no network at the start', [], 'localhost:4173', AT_HOME],
])('who publishes %s sends phones where they find him', async (_, origins, host, found) => {
  const server = { port: 4173, origins, isEverywhere: true }
  expect(await findNetworkOrigin(server, host)).toBe(found)
})

test('nobody is sent to a server that only this machine reaches', async () => {
  const server = { port: 4173, origins: [], isEverywhere: false }
  expect(await findNetworkOrigin(server, 'localhost:4173')).toBeUndefined()
})
