// What the servers on this machine let in.
import type { IncomingHttpHeaders, IncomingMessage } from 'node:http'
import { isIP } from 'node:net'

/** Whole projects come in one piece, also over sockets. */
export const MAX_BYTES = 1e8

/**
 * Any website may send requests to this machine from the browser of who visits it: it gets no answer. Our
 * own pages come from this machine, or from the very address that they ask.
 */
export function isFromOwnPage({ host, origin }: IncomingHttpHeaders): boolean {
  const asked = hostOf(`http://${host}`)
  // A website can make its own name mean this machine, but no number.
  if (!isLocal(asked) && !isIP(asked)) return false
  if (origin === undefined) return true
  const page = hostOf(origin)
  return isLocal(page) || page === asked
}

/** Nothing for a body that is too large. */
export async function readBody(incoming: IncomingMessage): Promise<Buffer | undefined> {
  const chunks: Buffer[] = []
  let size = 0
  // To the end in any case: a page reads no answer while it is still sending.
  for await (const chunk of incoming as AsyncIterable<Buffer>) {
    size += chunk.length
    if (size <= MAX_BYTES) chunks.push(chunk)
    else chunks.length = 0
  }
  return size <= MAX_BYTES ? Buffer.concat(chunks) : undefined
}

const isLocal = (host: string) =>
  /^(.+\.)?localhost$/.test(host) || host === '::1' || (isIP(host) > 0 && host.startsWith('127.'))

/** The empty text for what is no address: so sandboxed frames name their origin. */
function hostOf(address: string): string {
  try {
    return new URL(address).hostname.replace(/^\[|\]$/g, '')
  } catch {
    return ''
  }
}
