// Takes the picture of README.md while npm start runs: node tools/readmePicture.js [address]
import { writeFile } from 'node:fs/promises'
import { setTimeout as sleep } from 'node:timers/promises'

import { chromium } from 'playwright'

import { findChromium } from './chromium.js'

const browser = await chromium.launch({ executablePath: findChromium() })
const page = await browser.newPage({
  viewport: { width: 1200, height: 760 },
  deviceScaleFactor: 1.5,
})
await page.goto(process.argv[2] ?? 'http://localhost:4173/')
const phone = page.frameLocator('iframe')
for (const button of ['feed', 'play', 'feed', 'stroke']) {
  await phone.locator(`#BUTTON_WIDGET_${button}`).click()
  await sleep(700)
}
await page.mouse.move(0, 0)
const session = await page.context().newCDPSession(page)
const { data } = await session.send('Page.captureScreenshot', { format: 'webp', quality: 80 })
await writeFile('README.webp', data, 'base64')
await browser.close()
