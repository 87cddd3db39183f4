import { copyFile, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { build, preview } from 'vite'

import { runSource } from '../tools/runSource.js'

const CPU_SLOWDOWN = 4
/** Pages are painted frame by frame: with fewer openings the ratio changes from run to run. */
const ROUNDS = 45

/** Opens whole pages, each in a browser context that has nothing cached. */
export async function firstScreen(browser, barePages) {
  const folder = await mkdtemp(join(tmpdir(), 'bench-'))
  const { work } = await runSource('/bench/firstScreenWork.ts')
  process.env.WORK = join(folder, 'work.json')
  await writeFile(process.env.WORK, JSON.stringify(work))
  const outDir = join(folder, 'dist')
  // Running the source above has set it to "development", which would build the view library's slow form.
  process.env.NODE_ENV = 'production'
  await build({ logLevel: 'error', build: { outDir } })
  await copyFile('bench/shell.js', join(outDir, 'shell.js'))
  // Without our configuration, which would put the large shell of our stand-ins in the place of this one.
  const server = await preview({
    configFile: false,
    logLevel: 'error',
    build: { outDir },
    preview: { port: 0 },
  })
  const playerPages = server.resolvedUrls.local[0]

  async function open(address) {
    const context = await browser.newContext({ viewport: { width: 360, height: 640 } })
    const page = await context.newPage()
    await page.addInitScript(() => {
      new PerformanceObserver((list) => {
        const paint = list.getEntriesByName('first-contentful-paint')[0]
        if (paint) console.log(paint.startTime)
      }).observe({ type: 'paint', buffered: true })
    })
    const session = await context.newCDPSession(page)
    await session.send('Emulation.setCPUThrottlingRate', { rate: CPU_SLOWDOWN })
    // Looking for the buttons meanwhile would bring a script of its own into the page, and slow it down.
    const painted = page.waitForEvent('console', (message) => Number(message.text()) > 0)
    await page.goto(address)
    const paintedAt = Number((await painted).text())
    if ((await page.locator('button').count()) < 30) throw new Error(`not drawn: ${address}`)
    await context.close()
    return paintedAt
  }

  return {
    what: `opening the page until 30 buttons are painted, CPU slowed ${CPU_SLOWDOWN} times`,
    against: 'a bare page of the view library with the same buttons',
    wanted: 1.6,
    rounds: ROUNDS,
    ours: () => open(playerPages + 'index.html'),
    bare: () => open(barePages + 'bareButtons.html'),
    async close() {
      await server.close()
      await rm(folder, { recursive: true })
    },
  }
}
