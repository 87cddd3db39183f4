// npm run bench [-- words]: how much longer ours takes than a bare solution. People read the ratios:
// no test asserts them. With words, only the comparisons that are named so.
import { chromium } from 'playwright'
import { build, preview } from 'vite'

import { findChromium } from '../tools/chromium.js'
import { firstScreen } from './firstScreen.js'

const ROUNDS = 15

// Loading a file of ours through Vite sets it to "development", also for the builds that follow.
process.env.NODE_ENV = 'production'

const configFile = 'bench/vite.config.ts'
await build({ configFile, logLevel: 'error' })
const server = await preview({ configFile, logLevel: 'error', preview: { port: 0 } })
const pages = server.resolvedUrls.local[0]
const browser = await chromium.launch({ executablePath: findChromium() })

const opening = await firstScreen(browser, pages)
const words = process.argv.slice(2).join(' ')
for (const comparison of [...(await comparisonsInPage()), opening]) {
  if (comparison.what.includes(words)) await compare(comparison)
}

await opening.close()
await browser.close()
await server.close()

async function comparisonsInPage() {
  const page = await browser.newPage({ viewport: { width: 360, height: 640 } })
  await page.goto(pages)
  const found = await page.evaluate(() =>
    window.comparisons.map(({ what, against, wanted }) => ({ what, against, wanted })),
  )
  return found.map((comparison, index) => ({
    ...comparison,
    ours: () => page.evaluate((at) => window.comparisons[at].ours(), index),
    bare: () => page.evaluate((at) => window.comparisons[at].bare(), index),
  }))
}

/** By turns, so that both meet the same moods of the machine; the first round warms up. */
async function compare({ what, against, wanted, ours, bare }) {
  const times = { ours: [], bare: [] }
  for (let round = 0; round <= ROUNDS; round++) {
    const oursTime = await ours()
    const bareTime = await bare()
    if (round === 0) continue
    times.ours.push(oursTime)
    times.bare.push(bareTime)
  }
  const ratio = median(times.ours) / median(times.bare)
  const measured = `${median(times.ours).toFixed(1)} ms : ${median(times.bare).toFixed(1)} ms`
  console.log(`${ratio.toFixed(2)}  (wanted: at most ${wanted})  ${measured}`)
  console.log(`      ${what}\n      against ${against}\n`)
}

function median(numbers) {
  return numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)]
}
