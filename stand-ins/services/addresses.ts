// Stored data names the services by names that every page of this machine understands. Who comes over the
// network reads and writes the address there by which he has reached this machine: a new one breaks nothing.
import { isIP } from 'node:net'

import { settings } from '../../src/base/settings.ts'

const { port } = new URL(settings.lastingFileBase)
const LASTING = new RegExp(`http://(?:[\\w-]+\\.)*${settings.ownServiceDomain}:${port}/`, 'g')

/** By the header "host" of a request. */
export function shownText(text: string, host: string | null | undefined): string {
  const here = addressFor(host)
  return here ? text.replace(LASTING, here) : text
}

export function storedText(text: string, host: string | null | undefined): string {
  const here = addressFor(host)
  return here ? text.replaceAll(here, settings.lastingFileBase) : text
}

/** Nothing for who has asked by a name. */
function addressFor(host: string | null | undefined): string | undefined {
  const { hostname } = new URL(`http://${host}`)
  return isIP(hostname.replace(/^\[|\]$/g, '')) ? `http://${hostname}:${port}/` : undefined
}
