// What people do on the editor's page in most of its tests.
import type { Browser, Page } from 'playwright'
import { expect } from 'vitest'

export const press = (page: Page, name: string): Promise<void> =>
  page.getByRole('button', { name, exact: true }).click()

export const addButton = (page: Page): Promise<void> =>
  page.locator('.tile', { hasText: '按钮' }).click()

/** Opens the library, too. */
export async function addPicture(page: Page, name: string): Promise<void> {
  await press(page, '素材')
  const buffer = await page.screenshot({ clip: { x: 0, y: 0, width: 40, height: 30 } })
  const file = { name, mimeType: 'image/png', buffer }
  await page.locator('.library input[type=file]').setInputFiles(file)
}

export const countWidgets = (page: Page): Promise<number> => page.locator('.frame').count()

/** Both have a work with one button. */
export async function openInTwoWindows({
  browser,
  address,
}: {
  browser: Browser
  address: string
}): Promise<{ mine: Page; theirs: Page }> {
  const context = await browser.newContext({ viewport: { width: 1280, height: 800 } })
  const mine = await context.newPage()
  await mine.goto(`${address}editor/`)
  await addButton(mine)
  await press(mine, '一起编辑')
  const opening = context.waitForEvent('page')
  await mine.getByRole('link', { name: '先自己开一个窗口试试' }).click()
  const theirs = await opening
  await theirs.locator('.frame').waitFor()
  for (const page of [mine, theirs]) {
    await expect.poll(() => page.locator('.online-users span').count()).toBe(2)
  }
  return { mine, theirs }
}
