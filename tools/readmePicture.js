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
await page.goto(`${process.argv[2] ?? 'http://localhost:4173'}/editor/?sample=breathing`)
await page.getByRole('button', { name: '运行' }).click()
await page.frameLocator('iframe').getByText('开始').click()
await sleep(2000)
const session = await page.context().newCDPSession(page)
const { data } = await session.send('Page.captureScreenshot', { format: 'webp', quality: 80 })
await writeFile('README.webp', data, 'base64')
await browser.close()
