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
])('who publishes %s sends phones where they find him', async (_, origins, host, found) => {
  expect(await findNetworkOrigin({ origins, isEverywhere: true }, host)).toBe(found)
})

test('nobody is sent to a server that only this machine reaches', async () => {
  expect(await findNetworkOrigin({ origins: [], isEverywhere: false }, 'localhost')).toBeUndefined()
})
