// Lets browser tests have the stand-in services, which run in Node.js: see tests/services.ts.
import { startServices, type Ports, type Services } from '../stand-ins/services/server.ts'
import { services } from '../stand-ins/services/services.ts'
import type { Failure } from '../stand-ins/services/trials.ts'

const running = new Map<number, Services>()

const get = (port: number) => {
  const found = running.get(port)
  if (!found) throw new Error(`no services run on port ${port}`)
  return found
}

export const serviceCommands = {
  async startServices(_: unknown, ports?: Ports) {
    const started = await startServices(services, ports)
    running.set(started.ports.port, started)
    return started.ports
  },
  async stopServices(_: unknown, port: number) {
    await get(port).stop()
    running.delete(port)
  },
  failRequests: (_: unknown, port: number, request: string, failure: Failure, times?: number) =>
    get(port).fail(request, failure, times),
  getServiceRequests: (_: unknown, port: number) => get(port).requests,
}
