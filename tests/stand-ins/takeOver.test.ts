import { EventEmitter } from 'node:events'
import { mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { PreviewServer } from 'vite'
import { expect, onTestFinished, test, vi } from 'vitest'

import { startServices } from '../../stand-ins/services/server.ts'
import { services } from '../../stand-ins/services/services.ts'
import { SERVICE_PORTS } from '../../tools/servicePorts.js'

test('who starts beside another server keeps what people save once that one has ended', async () => {
  const folder = await mkdtemp(join(tmpdir(), 'data-'))
  vi.stubEnv('SERVICE_DATA', folder)
  const { standIns } = await import('../../tools/standIns.ts')
  const other = await startServices(services)
  Object.assign(SERVICE_PORTS, other.ports)

  const httpServer = new EventEmitter()
  onTestFinished(async () => {
    httpServer.emit('close')
    await rm(folder, { recursive: true })
  })
  const warn = vi.fn()
  const config = { preview: {}, logger: { warn } }
  const server = { middlewares: { use: () => {} }, httpServer, config }
  const { configurePreviewServer } = standIns(undefined)
  await (configurePreviewServer as (_: PreviewServer) => Promise<void>)(server as never)
  expect(warn.mock.calls).toEqual([[expect.stringContaining(`port ${other.ports.port} is taken`)]])

  await other.stop()
  const ask = () => fetch(`http://127.0.0.1:${SERVICE_PORTS.port}/velamin/clouddb/currentTime`)
  await expect.poll(ask).toHaveProperty('status', 200)
})
