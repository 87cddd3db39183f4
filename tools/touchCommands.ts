// Lets browser tests touch the page as quickly as a finger does: see tests/touch.ts.
import type { BrowserCommandContext } from 'vitest/node'

export const touchCommands = {
  tapAt: ({ page }: BrowserCommandContext, x: number, y: number) => page.touchscreen.tap(x, y),
}
