import { onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'

/** On a computer the player takes the emulator's road; Linux would count as a phone. */
export const COMPUTER =
  'Mozilla/5.0 (Windows NT 10.0; Win64; x64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/120.0.0.0 Safari/537.36'

/** Pages opened from now on take the browser for this one. */
export async function pretendToBe(userAgent: string): Promise<void> {
  const { userAgent: before } = navigator
  await cdp().send('Emulation.setUserAgentOverride', { userAgent })
  onTestFinished(async () => {
    await cdp().send('Emulation.setUserAgentOverride', { userAgent: before })
  })
}
