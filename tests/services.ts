import { afterAll } from 'vitest'
import { commands } from 'vitest/browser'

import { environmentConfig, playerEnvironmentConfig, settings } from '#base/settings.ts'

import type { Ports } from '../stand-ins/services/server.ts'
import type { Failure, RecordedRequest } from '../stand-ins/services/trials.ts'

declare module 'vitest/browser' {
  interface BrowserCommands {
    startServices: (ports?: Ports) => Promise<Ports>
    stopServices: (port: number) => Promise<void>
    failRequests: (port: number, request: string, failure: Failure, times?: number) => Promise<void>
    getServiceRequests: (port: number) => Promise<RecordedRequest[]>
  }
}

export type TestServices = Awaited<ReturnType<typeof startServices>>

/** Starts services for the test file that calls this at its top, and lets the player find them. */
export async function startServices() {
  const ports = await commands.startServices()
  const { port, socketPort, coEditPort } = ports
  const pointToThem = (addresses: Addresses) => {
    addresses.settings.roomSocketPort = String(socketPort)
    for (const group of Object.values(addresses)) {
      for (const [name, address] of Object.entries(group)) {
        if (typeof address !== 'string') continue
        const here = address.replace(/:8787\b/, `:${port}`).replace(/:8098\b/, `:${coEditPort}`)
        Object.assign(group, { [name]: here })
      }
    }
  }
  pointToThem({ settings, environmentConfig, playerEnvironmentConfig })
  liftTimeLimits()
  afterAll(() => commands.stopServices(port))
  return {
    /** The next request like "GET /velamin/clouddb/currentTime" fails in this way. */
    fail: (request: string, failure: Failure, times?: number) =>
      commands.failRequests(port, request, failure, times),
    requests: () => commands.getServiceRequests(port),
    /** Another page has addresses of its own. */
    async serve(page: Window) {
      const load = `import('/src/base/settings.ts')`
      const { settings, environmentConfig, playerEnvironmentConfig } = await (
        page as Window & { eval: (text: string) => Promise<Addresses> }
      ).eval(load)
      pointToThem({ settings, environmentConfig, playerEnvironmentConfig })
    },
    /** What the services kept is lost then. */
    stop: () => commands.stopServices(port),
    startAgain: () => commands.startServices(ports),
  }
}

interface Addresses {
  settings: typeof settings
  environmentConfig: object
  playerEnvironmentConfig: object
}

/** The service has heard the request, and says no. */
export const refusal = (code: number, msg: string) => ({ status: 200, body: { code, msg } })

let isNextLimited = false

/** The next request waits for its answer a fiftieth of the time that it would. */
export function shortenNextTimeLimit(): void {
  isNextLimited = true
}

/** All others wait as long as the test: on a busy machine an answer may take longer than an app's user waits. */
function liftTimeLimits(): void {
  const limit = Object.getOwnPropertyDescriptor(XMLHttpRequest.prototype, 'timeout')!
  Object.defineProperty(XMLHttpRequest.prototype, 'timeout', {
    ...limit,
    set(milliseconds: number) {
      limit.set!.call(this, isNextLimited ? milliseconds / 50 : 0)
      isNextLimited = false
    },
  })
}
