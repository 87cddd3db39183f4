import { detectEnvironment, settings } from './settings.ts'

export const isDataUrl = (text: string): boolean => text.startsWith('data:')

export const isDataImageUrl = (text: string): boolean => text.startsWith('data:image/')

/** A file or picture of the phone itself. */
export const isDeviceFileUrl = (text: string): boolean => /^(file:\/\/\/|content:\/\/)/.test(text)

export const isBlobUrl = (text: string): boolean => text.startsWith('blob:')

export const isHttpUrl = (text: string): boolean => /^https?:\/\//.test(text)

/** An address, as opposed to the id of a picture or sound of the work. */
export const isResourceUrl = (value: unknown): value is string =>
  typeof value === 'string' &&
  (isHttpUrl(value) || isDeviceFileUrl(value) || isBlobUrl(value) || isDataImageUrl(value))

/** What a web view takes as an address. */
export const HTTP_URL_PATTERN = /^https?:\/\/(www\.)?[a-z0-9-]+\.\w/i

/** The full address of code in the widget catalogue; nothing for any other, also when ".." leads out. */
export function toCatalogueAddress(address: string): string | undefined {
  const { href } = new URL(address, document.baseURI)
  return href.startsWith(settings.WIDGET_CATALOGUE_BASE) ? href : undefined
}

/** The query of an address: of a repeated key the last value. */
export function parseUrlQuery(address: string): Record<string, string> {
  const query = Object.fromEntries(new URLSearchParams(address.split('?')[1] ?? ''))
  // Chat apps append words of their own to a shared invitation.
  if (query.inviteCode) query.inviteCode = query.inviteCode.split(' ')[0] ?? ''
  return query
}

export function removeEditorQueryParams(keys: readonly string[]): void {
  const query = Object.entries(parseUrlQuery(location.href)).filter(([key]) => !keys.includes(key))
  showEditorAddress(query.length ? '?' + new URLSearchParams(query).toString() : '')
}

export function setEditorWorkId(workId: string | number): void {
  const query = { ...parseUrlQuery(location.href), workId: String(workId) }
  showEditorAddress('?' + new URLSearchParams(query).toString())
}

export function getShareLink(workId: string | number): string {
  const isPublic = detectEnvironment() === 'production'
  const site = isPublic ? settings.publicSiteAddress : location.origin
  return `${site}/editor/player/${encodeURIComponent(workId)}?channel=community`
}

/** True for our own services' domain and the hosts below it. */
export const isOwnServiceHost = (host: string): boolean =>
  // With the dot: a stranger's host may merely end in the same letters.
  host === settings.ownServiceDomain || host.endsWith('.' + settings.ownServiceDomain)

/** Programs may ask any address but the log-in of our own services. */
export function isAllowedRequestUrl(address: string): boolean {
  try {
    return !isOwnServiceHost(new URL(address).hostname) || !address.includes('login')
  } catch (error) {
    console.error('isValidUrl error', error)
    return true
  }
}

export const isBlockedSocketHost = (address: string | undefined): boolean =>
  settings.blockedSocketHosts.some((host) => address?.includes(host))

// Without a new entry in the history, and without a reload.
const showEditorAddress = (query: string) =>
  history.replaceState(history.state, '', '/editor/' + query)
