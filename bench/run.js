// npm run bench [-- words]: how much longer ours takes than a bare solution. People read the ratios:
// no test asserts them. With words, only the comparisons that are named so.
import { chromium } from 'playwright'
import { build, preview } from 'vite'

import { findChromium } from '../tools/chromium.js'
import { firstScreen } from './firstScreen.js'

const ROUNDS = 15
/** What runs often gets faster for a while. */
const WARM_UP_MS = 3000

// Loading a file of ours through Vite sets it to "development", also for the builds that follow.
process.env.NODE_ENV = 'production'

const configFile = 'bench/vite.config.ts'
await build({ configFile, logLevel: 'error' })
const server = await preview({ configFile, logLevel: 'error', preview: { port: 0 } })
const pages = server.resolvedUrls.local[0]
const browser = await chromium.launch({ executablePath: findChromium() })
const words = process.argv.slice(2).join(' ')

const overview = await openPage()
const found = await overview.evaluate(() =>
  window.comparisons.map(({ what, against, wanted }) => ({ what, against, wanted })),
)
await overview.close()
for (const [index, comparison] of found.entries()) {
  if (!comparison.what.includes(words)) continue
  const page = await openPage()
  const ours = () => page.evaluate((at) => window.comparisons[at].ours(), index)
  const bare = () => page.evaluate((at) => window.comparisons[at].bare(), index)
  await compare({ ...comparison, ours, bare })
  const remark = await page.evaluate((at) => window.comparisons[at].remark?.(), index)
  if (remark) console.log(`      ${remark}\n`)
  await page.close()
}

const opening = await firstScreen(browser, pages)
if (opening.what.includes(words)) await compare(opening)
await opening.close()

await browser.close()
await server.close()

async function openPage() {
  const page = await browser.newPage({ viewport: { width: 360, height: 640 } })
  await page.goto(pages)
  return page
}

/** By turns, so that both meet the same moods of the machine. */
async function compare({ what, against, wanted, ours, bare, rounds = ROUNDS }) {
  const start = Date.now()
  do {
    await ours()
    await bare()
  } while (Date.now() - start < WARM_UP_MS)

  const times = { ours: [], bare: [] }
  for (let round = 0; round < rounds; round++) {
    times.ours.push(await ours())
    times.bare.push(await bare())
  }
  const ratio = median(times.ours) / median(times.bare)
  const measured = `${median(times.ours).toFixed(1)} ms : ${median(times.bare).toFixed(1)} ms`
  console.log(`${ratio.toFixed(2)}  (wanted: at most ${wanted})  ${measured}`)
  console.log(`      ${what}\n      against ${against}\n`)
}

function median(numbers) {
  return numbers.toSorted((a, b) => a - b)[Math.floor(numbers.length / 2)]
}
