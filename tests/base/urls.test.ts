import { afterEach, expect, test, vi } from 'vitest'

import { settings } from '#base/settings.ts'
import {
  getShareLink,
  isAllowedRequestUrl,
  isBlockedSocketHost,
  parseUrlQuery,
  removeEditorQueryParams,
  setEditorWorkId,
} from '#base/urls.ts'

afterEach(() => vi.unstubAllGlobals())

test.each([
  ['https://api.maker.com/user/login', false],
  ['https://maker.com/login', false],
  ['https://api.maker.com/works', true],
  ['https://filmmaker.com/login', true],
  ['/login', true],
])('a program may ask %s: %s', (address, isAllowed) => {
  vi.spyOn(console, 'error').mockReturnValue()
  settings.ownServiceDomain = 'maker.com'
  expect(isAllowedRequestUrl(address)).toBe(isAllowed)
})

test('only the sockets of our own service are closed to programs', () => {
  settings.blockedSocketHosts = ['socket.maker.com']
  expect(isBlockedSocketHost('wss://socket.maker.com:9090/x')).toBe(true)
  expect(isBlockedSocketHost('wss://example.com')).toBe(false)
  expect(isBlockedSocketHost(undefined)).toBe(false)
})

test("the editor's address is rewritten in place", () => {
  let address = 'https://site/editor/?inviteCode=ab%20cd&x=1&x=2'
  vi.stubGlobal('location', {
    get href() {
      return address
    },
    hostname: 'site',
    origin: 'https://site',
  })
  vi.stubGlobal('history', { replaceState: (_: unknown, __: string, to: string) => (address = to) })

  expect(parseUrlQuery(location.href)).toEqual({ inviteCode: 'ab', x: '2' })
  setEditorWorkId(7)
  expect(address).toBe('/editor/?inviteCode=ab&x=2&workId=7')
  removeEditorQueryParams(['inviteCode', 'x'])
  expect(address).toBe('/editor/?workId=7')
  removeEditorQueryParams(['workId'])
  expect(address).toBe('/editor/')
  expect(getShareLink(7)).toBe(settings.publicSiteAddress + '/editor/player/7?channel=community')
})
