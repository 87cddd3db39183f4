/** The phone's own requests: the rules for pages of different origins don't apply to them. */
export interface NativeHttpClient {
  /** Throws at once for headers and, after "utf8", for a body that are no texts. */
  sendRequest(
    address: string,
    options: { method: string; headers: Record<string, string>; data?: string },
    done: (answer: { status: number; data: string }) => void,
    failed: (answer: { status: number; error: string }) => void,
  ): void
  /** For all requests from now on. */
  setDataSerializer(name: string): void
}

interface ShellWindow {
  cordova?: { plugin?: { http?: NativeHttpClient } }
}

/** The shell adds it after the page's scripts have run: look it up at each use. */
export function getNativeHttpClient(): NativeHttpClient {
  const client = (window as ShellWindow).cordova?.plugin?.http
  if (!client) throw new Error('the shell has no plugin cordova.plugin.http')
  return client
}
