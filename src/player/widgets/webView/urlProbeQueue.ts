import { reportFailure } from '#base/reportFailure.ts'
import { isHttpUrl } from '#base/urls.ts'

export type ProbeResult = 'success' | 'fail'

interface Probe {
  address: string
  tell: (result: ProbeResult) => void
}

/** An address that takes the connection and never answers would hold up all behind it. */
const PROBE_TIMEOUT_MS = 20_000

/** Finds out, one address after the other, whether anybody answers there. */
export class UrlProbeQueue {
  state: 'end' | 'doing' = 'end'
  private readonly waiting: Probe[] = []

  /** Calls back exactly once: in an idle queue at once, when the address is none of the web. */
  execute(address: string, tell: Probe['tell']): void {
    this.waiting.push({ address, tell })
    if (this.state === 'end') void this.drain()
  }

  private async drain(): Promise<void> {
    this.state = 'doing'
    for (let probe = this.waiting.shift(); probe; probe = this.waiting.shift()) {
      const { address, tell } = probe
      const result = isHttpUrl(address) ? await probeAddress(address) : 'fail'
      try {
        tell(result)
      } catch (error) {
        // A handler of the program failed: that is no concern of the addresses still waiting.
        reportFailure(error)
      }
    }
    this.state = 'end'
  }
}

/** One for all web views of the page. */
export const urlProbeQueue = new UrlProbeQueue()

async function probeAddress(address: string): Promise<ProbeResult> {
  const request = new AbortController()
  const timer = setTimeout(() => request.abort(), PROBE_TIMEOUT_MS)
  try {
    // In this mode any answer counts, and none of it can be read.
    await fetch(address, { mode: 'no-cors', signal: request.signal })
    return 'success'
  } catch {
    return 'fail'
  } finally {
    clearTimeout(timer)
    // The page itself is loaded by the frame.
    request.abort()
  }
}
