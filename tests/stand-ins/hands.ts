// How somebody touches the page: with a mouse, or with a finger.
import type { Locator, Page } from 'playwright'

interface Hand {
  tap: (target: Locator) => Promise<void>
  drag: (target: Locator, to: { x: number; y: number }) => Promise<void>
}

/** Where one takes hold of a block. */
export async function gripOf(target: Locator) {
  const element = (await target.elementHandle())!
  // The list of blocks slides in.
  await element.waitForElementState('stable')
  const { x, y } = (await element.boundingBox())!
  return { x: x + 12, y: y + 10 }
}

export const mouseOn = (page: Page): Hand => ({
  tap: (target) => target.click(),
  async drag(target, to) {
    const { x, y } = await gripOf(target)
    await page.mouse.move(x, y)
    await page.mouse.down()
    await page.mouse.move(to.x, to.y, { steps: 10 })
    await page.mouse.up()
  },
})

/** Each finger is at a place of its own. Without places, all are lifted. */
export async function fingersOn(page: Page) {
  const session = await page.context().newCDPSession(page)
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...fingers: [x: number, y: number][]) =>
    session.send('Input.dispatchTouchEvent', {
      type,
      touchPoints: fingers.map(([x, y], id) => ({ x, y, id })),
    })
}

export async function fingerOn(page: Page): Promise<Hand> {
  const touch = await fingersOn(page)
  return {
    tap: (target) => target.tap(),
    async drag(target, to) {
      const { x: startX, y: startY } = await gripOf(target)
      await touch('touchStart', [startX, startY])
      for (let step = 0.1; step < 1.05; step += 0.1) {
        await touch('touchMove', [startX + (to.x - startX) * step, startY + (to.y - startY) * step])
      }
      await touch('touchEnd')
    },
  }
}
