import { expect, test, vi } from 'vitest'

import { settings } from '#base/settings.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'
import {
  extensionHttp,
  extensionWebSocket,
  stepper,
} from '#player/device/extension/modules/ownModules.ts'

import { startServices } from '../../services.ts'
import { toviShell } from '../inShell.ts'

const services = await startServices()

test("requests go out through the phone's shell, with or without callbacks", async () => {
  const address = `${settings.serverHost}/velamin/clouddb/currentTime`
  const answer = await new Promise((done, failed) =>
    extensionHttp.get(address, { a: 1 }, undefined, done, failed),
  )
  expect(answer).toMatchObject({ status: 200 })
  extensionHttp.post(address, { b: 2 })
  await expect
    .poll(async () => (await services.requests()).map(({ query, body }) => query + body))
    .toEqual(['a=1', '{"b":2}'])
})

test("sockets go to the shell's plugin, but never to our own rooms", () => {
  const plugin = shellPlugin('CordovaWebsocketPlugin')
  const connect = vi.spyOn(plugin, 'wsConnect').mockImplementation(() => {})
  const close = vi.spyOn(plugin, 'wsClose')
  const tell = vi.fn<() => void>()
  for (const url of ['wss://socket.tovi.localhost/rooms', 'wss://example.com']) {
    extensionWebSocket.wsConnect({ url }, tell, tell, tell)
  }
  expect(connect.mock.calls).toEqual([[{ url: 'wss://example.com' }, tell, tell, tell]])
  extensionWebSocket.wsClose('1')
  expect(close).toHaveBeenCalledWith('1', 1000, 'bye')
  expect(tell).not.toHaveBeenCalled()
})

test('the step counter answers with yes or no', async () => {
  expect(await stepper.isStepCountingAvailable()).toBe(true)
  toviShell.setStepCounter({ isCountingAllowed: false })
  expect(await stepper.requestPermission()).toBe(false)
})
