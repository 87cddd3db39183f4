// What tests see of the requests, and what they let go wrong on the way.
import type { Socket } from 'socket.io'

/** The status comes with its body, or nothing comes. */
export type Failure = { status: number; body?: unknown } | { delayMs: number } | 'silence' | 'drop'

export interface RecordedRequest {
  method: string
  path: string
  query: string
  headers: Record<string, string>
  body: string
}

export interface Trials {
  /** All requests since the start, preflight questions left out. */
  requests: RecordedRequest[]
  /**
   * The next requests of a route ("GET /velamin/clouddb/currentTime") fail in this way. "SOCKET join" is
   * the event of that name; all but answers with a status are possible there.
   */
  fail: (route: string, failure: Failure, times?: number) => void
}

/** While they are off nothing is recorded: a day's uploads would fill the memory. */
export function createTrials(isOn: boolean) {
  const requests: RecordedRequest[] = []
  const failures: { route: string; failure: Failure; times: number }[] = []

  /** Gives how this request is to fail. */
  function meet(
    method: string,
    path: string,
    describe: () => Omit<RecordedRequest, 'method' | 'path'>,
  ): Failure | undefined {
    if (!isOn) return undefined
    requests.push({ method, path, ...describe() })
    const planned = failures.find(({ times, route }) => times > 0 && route === `${method} ${path}`)
    if (planned) planned.times--
    return planned?.failure
  }

  const watch = (socket: Socket) =>
    socket.use(([event, data], next) => {
      const failure = meet('SOCKET', event, () => ({
        query: new URLSearchParams(socket.handshake.query as Record<string, string>).toString(),
        headers: {},
        body: JSON.stringify(data),
      }))
      if (!failure) next()
      else if (failure === 'drop') socket.conn.close()
      else if (typeof failure === 'object' && 'delayMs' in failure) {
        setTimeout(next, failure.delayMs)
      }
    })

  const fail: Trials['fail'] = (route, failure, times = 1) =>
    void failures.push({ route, failure, times })
  return { requests, fail, meet, watch }
}
