import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import { expect, onTestFinished, test, vi } from 'vitest'

import { previewService } from '../../stand-ins/previewService.ts'

test('a server that runs for weeks keeps the apps that people still try out, and no others', async () => {
  const serve = previewService()
  const server = createServer((request, response) => serve(request, response, () => {}))
  await once(server.listen(0), 'listening')
  onTestFinished(() => void server.close())
  const address = `http://localhost:${(server.address() as AddressInfo).port}/editor/service/compile`
  const play = (id: string) =>
    fetch(address, { method: 'POST', body: JSON.stringify({ id, data: { id } }) })
  const load = async (id: string) => (await fetch(`${address}?id=${id}`)).json()
  let hours = 0
  vi.spyOn(performance, 'now').mockImplementation(() => hours * 3600_000)
  await play('left')
  await play('played')
  for (; hours < 100; hours += 20) {
    expect(await load('played')).toEqual({ id: 'played' })
    await play('other')
  }
  expect(await load('left')).toBeNull()
})
