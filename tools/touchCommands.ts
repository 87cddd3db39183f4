// Lets browser tests touch the page as quickly as a finger does: see tests/touch.ts.
import type { BrowserCommandContext } from 'vitest/node'

export const touchCommands = {
  tapAt: ({ page }: BrowserCommandContext, x: number, y: number) => page.touchscreen.tap(x, y),

  /** Waits for no answer of the page. Each finger comes down at the moment when the last one leaves. */
  async tapQuicklyAt({ page }: BrowserCommandContext, places: { x: number; y: number }[]) {
    const browser = await page.context().newCDPSession(page)
    const now = Date.now() / 1000
    const send = (type: 'touchStart' | 'touchEnd', place: { x: number; y: number }, time: number) =>
      browser.send('Input.dispatchTouchEvent', {
        type,
        touchPoints: [place],
        timestamp: now + time,
      })
    await Promise.all(
      places.flatMap((place, index) => [
        send('touchStart', place, index / 10),
        send('touchEnd', place, (index + 1) / 10),
      ]),
    )
    await browser.detach()
  },
}
