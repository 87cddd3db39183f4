import { expect, test, vi } from 'vitest'

import { startAnalytics, trackEvent } from '#base/analytics.ts'
import { settings } from '#base/settings.ts'

test('page views and events are sent with the page they come from', async () => {
  // Also on a machine that is offline.
  vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(true)
  settings.analyticsAddress = 'http://collect.example/sa'
  const sent: { event: string; properties: Record<string, unknown> }[] = []
  const send = vi.spyOn(navigator, 'sendBeacon').mockImplementation((address, text) => {
    expect(address).toBe('http://collect.example/sa?project=default')
    return Boolean(sent.push(JSON.parse(text as string)))
  })
  const find = (event: string) => sent.filter((record) => record.event === event)

  await startAnalytics()
  await expect.poll(() => find('$pageview')).toHaveLength(1)

  trackEvent('created', { blockType: 'x', ID: 1, text: 'a'.repeat(6000) })
  await expect.poll(() => find('created')).toHaveLength(1)
  expect(find('created')[0]?.properties).toMatchObject({
    block_type: 'x',
    _i_d: 1,
    text: 'a'.repeat(5000),
    $app_id: location.host,
    $app_name: 'Mintleaf',
    page: 'editor',
  })

  const address = location.href
  history.replaceState(history.state, '', address + '#next')
  history.replaceState(history.state, '', address + '#next')
  await expect.poll(() => find('$pageview')).toHaveLength(2)
  history.replaceState(history.state, '', address)
  send.mockRestore()
})
