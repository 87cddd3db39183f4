import { afterAll } from 'vitest'
import { commands } from 'vitest/browser'

import { environmentConfig, playerEnvironmentConfig, settings } from '#base/settings.ts'

import type { Failure, RecordedRequest } from '../stand-ins/services/server.ts'

declare module 'vitest/browser' {
  interface BrowserCommands {
    startServices: () => Promise<{ port: number; socketPort: number }>
    stopServices: (port: number) => Promise<void>
    failRequests: (port: number, request: string, failure: Failure, times?: number) => Promise<void>
    getServiceRequests: (port: number) => Promise<RecordedRequest[]>
  }
}

/** Starts services for the test file that calls this at its top, and lets the player find them. */
export async function startServices() {
  const { port, socketPort } = await commands.startServices()
  settings.roomSocketPort = String(socketPort)
  for (const addresses of [settings, environmentConfig, playerEnvironmentConfig]) {
    for (const [name, address] of Object.entries(addresses)) {
      if (typeof address !== 'string') continue
      Object.assign(addresses, { [name]: address.replace(/:8787\b/, `:${port}`) })
    }
  }
  afterAll(() => commands.stopServices(port))
  return {
    /** The next request like "GET /velamin/clouddb/currentTime" fails in this way. */
    fail: (request: string, failure: Failure, times?: number) =>
      commands.failRequests(port, request, failure, times),
    requests: () => commands.getServiceRequests(port),
  }
}

/** The next request waits for its answer a fiftieth of the time that it would. */
export function shortenNextTimeLimit(): void {
  const limit = Object.getOwnPropertyDescriptor(XMLHttpRequest.prototype, 'timeout')!
  Object.defineProperty(XMLHttpRequest.prototype, 'timeout', {
    ...limit,
    set(milliseconds: number) {
      Object.defineProperty(XMLHttpRequest.prototype, 'timeout', limit)
      limit.set!.call(this, milliseconds / 50)
    },
  })
}
