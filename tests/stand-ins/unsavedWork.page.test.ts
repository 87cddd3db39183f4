// Pages that end without a word, as on a tablet that runs out of memory. Nobody asks them anything.
import type { BrowserContext, Page } from 'playwright'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest'

import { wavFile } from '../../samples/wavFile.ts'
import { addButton, addPicture, countWidgets, press } from './editorPages.ts'
import { startPages } from './startPages.ts'

let pages: Awaited<ReturnType<typeof startPages>>
beforeAll(async () => {
  pages = await startPages()
})
afterAll(() => pages.stop())

/** One tablet. */
let context: BrowserContext
beforeEach(async () => {
  context = await pages.browser.newContext({ viewport: { width: 1280, height: 800 } })
})
afterEach(() => context.close())

async function openEditor(query = ''): Promise<Page> {
  const page = await context.newPage()
  await page.goto(`${pages.address}editor/${query}`)
  await page.locator('.tile').first().waitFor()
  return page
}

const nameWork = async (page: Page, title: string) => {
  await page.locator('.title input').fill(title)
  await page.keyboard.press('Enter')
}
const titleOf = (page: Page) => page.locator('.title input').inputValue()
const save = async (page: Page) => {
  await press(page, '保存')
  await page.getByText('已保存').waitFor()
}
const offerOf = (page: Page, title: string) => page.getByText(`“${title}”`)

/** A press right when the question comes was meant for something else. */
const leave = async (page: Page, title: string) => {
  const isAsked = async () => {
    if (await offerOf(page, title).isVisible()) await press(page, '先留着')
    return offerOf(page, title).isVisible()
  }
  await offerOf(page, title).waitFor()
  await expect.poll(isAsked).toBe(false)
}

/** What the browser has of works that aren't saved: the names of the parts. */
const listKept = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    const settle = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
    const database = await settle(indexedDB.open('unsavedWorks'))
    const parts = await settle(database.transaction('grid').objectStore('grid').getAll())
    database.close()
    return parts.map(({ name }) => name)
  })

/** As when the browser crashes: the page can do nothing more. */
async function crash(page: Page): Promise<void> {
  const session = await context.newCDPSession(page)
  const end = page.waitForEvent('crash')
  session.send('Page.crash').catch(() => {})
  await end
  await page.close()
}

/** As when somebody turns to another app of his tablet. */
const hide = (page: Page): Promise<void> =>
  page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })

test('a new work comes back with a picture and a sound that were never uploaded', async () => {
  await context.route('**/cdn/**', (route) => route.abort())
  const page = await openEditor()
  await nameWork(page, '小狗')
  await addPicture(page, 'dog.png')
  await page.locator('.library li').waitFor()
  await page.getByText('声音', { exact: true }).click()
  const buffer = Buffer.from(wavFile(new Float32Array(8000), 8000))
  const sound = { name: 'bark.wav', mimeType: 'audio/wav', buffer }
  await page.locator('.library input[type=file]').setInputFiles(sound)
  await page.getByRole('button', { name: '听一听' }).waitFor()
  // The work, the blocks of its screen, and two files.
  await expect.poll(() => listKept(page)).toHaveLength(4)
  await crash(page)

  const again = await openEditor()
  await offerOf(again, '小狗').waitFor()
  await context.unroute('**/cdn/**')
  await press(again, '打开')
  await expect.poll(() => titleOf(again)).toBe('小狗')
  await press(again, '素材')
  const picture = again.locator('.library li img')
  await expect.poll(() => picture.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(40)
  await again.getByText('声音', { exact: true }).click()
  await press(again, '听一听')
  await press(again, '停止')
  await save(again)
  await expect.poll(() => listKept(again)).toEqual([])
})

test('nobody takes a work that was never saved for the file of the same name that he has just opened', async () => {
  const page = await openEditor()
  await nameWork(page, '作品')
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await crash(page)
  const again = await context.newPage()
  await again.goto(pages.address)
  const work = { title: '作品', screens: { S: {} }, screenIds: ['S'] }
  const file = { name: '作品(3).json', mimeType: '', buffer: Buffer.from(JSON.stringify(work)) }
  await again.getByLabel('打开作品文件…').setInputFiles(file)
  await again.getByText('还有一个作品“作品”没有保存').waitFor()
})

test('changes of a saved work wait for its next opening, and never replace a newer version unasked', async () => {
  const page = await openEditor()
  await addButton(page)
  await nameWork(page, '猫')
  await save(page)
  const { search } = new URL(page.url())
  await addButton(page)
  await page.locator('.title input').fill('花猫')
  await hide(page)
  await crash(page)

  // Another work has nothing to do with it.
  const other = await openEditor()
  await addButton(other)
  await nameWork(other, '狗')
  const theirs = await pages.browser.newPage()
  await theirs.goto(`${pages.address}editor/${search}`)
  await theirs.locator('.frame').waitFor()
  for (let count = 0; count < 3; count++) await addButton(theirs)
  await save(theirs)

  const again = await openEditor(search)
  await offerOf(again, '花猫').waitFor()
  expect(await countWidgets(again)).toBe(4)
  await press(again, '接着做')
  await expect.poll(() => countWidgets(again)).toBe(2)
  await press(again, '保存')
  await press(again, '保存这一份')
  await again.getByText('已保存').waitFor()
  await theirs.close()
})

test('a crash in the middle of a note, or of the name, takes nothing that one has typed', async () => {
  const page = await openEditor()
  await page.locator('.cover').waitFor({ state: 'detached' })
  await page.mouse.click(600, 600, { button: 'right' })
  await page.locator('[name=global_comment]').click()
  await page.keyboard.type('先跳')
  await page.keyboard.press('Control+s')
  await page.getByText('已保存').waitFor()
  await expect.poll(() => listKept(page)).toEqual([])
  const { search } = new URL(page.url())
  await page.keyboard.type('再跑')
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await crash(page)

  const again = await openEditor(search)
  await press(again, '接着做')
  const note = again.locator('.tamberCommentTextarea')
  await expect.poll(() => note.inputValue()).toBe('先跳再跑')
  await save(again)
  await again.locator('.title input').fill('小狗')
  await expect.poll(() => listKept(again)).toHaveLength(2)
  await crash(again)
  await offerOf(await openEditor(search), '小狗').waitFor()
})

test('what one had of a work that the services have lost comes back as a new one', async () => {
  const page = await openEditor()
  await addButton(page)
  await nameWork(page, '鱼')
  await save(page)
  const { search } = new URL(page.url())
  await addButton(page)
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await crash(page)

  const isGone = { code: 40500103, data: null }
  await context.route('**/velamin/web/work/*/load*', (route) => route.fulfill({ json: isGone }))
  const again = await openEditor(search)
  await press(again, '确定')
  await offerOf(again, '鱼').waitFor()
  await press(again, '接着做')
  await expect.poll(() => countWidgets(again)).toBe(2)
  await save(again)
  expect(new URL(again.url()).search).not.toBe(search)
})

test('an iPad that loads the page anew brings back its own work, with what one was typing', async () => {
  // Safari tells no page there that one leaves it.
  await context.addInitScript(() => {
    const hold = (event: Event) => event.isTrusted && event.stopImmediatePropagation()
    window.addEventListener('beforeunload', hold)
  })
  const mine = await openEditor()
  await addButton(mine)
  const other = await openEditor()
  await nameWork(other, '别的')
  await expect.poll(() => listKept(other)).toHaveLength(4)
  await mine.locator('.title input').fill('我的')
  await mine.reload()
  await offerOf(mine, '我的').waitFor()
  await press(mine, '丢掉')
  // A hasty finger loses nothing.
  await mine.getByText('丢掉以后找不回来').waitFor()
  expect(await listKept(mine)).toHaveLength(4)
  await press(mine, '丢掉')
  await expect.poll(() => listKept(mine)).toHaveLength(2)
  expect(await countWidgets(mine)).toBe(0)

  await crash(other)
  await mine.reload()
  await offerOf(mine, '别的').waitFor()
})

test('on a tablet that several have, each finds his own work and leaves the others theirs', async () => {
  const mine = await openEditor()
  await addButton(mine)
  await nameWork(mine, '小红的')
  await expect.poll(() => listKept(mine)).toHaveLength(2)
  await crash(mine)
  // Nobody answers here, and turns to another tab.
  await offerOf(await openEditor(), '小红的').waitFor()
  const theirs = await openEditor()
  await leave(theirs, '小红的')
  await addButton(theirs)
  await nameWork(theirs, '小明的')
  await expect.poll(() => listKept(theirs)).toHaveLength(4)
  await crash(theirs)

  const again = await openEditor()
  await again.getByRole('button', { name: '小红的' }).click()
  await offerOf(again, '小红的').waitFor()
  // Somebody may have begun before the question came.
  await again.locator('.tile', { hasText: '按钮' }).dispatchEvent('click')
  await press(again, '打开')
  await press(again, '不保存，直接打开')
  await expect.poll(() => titleOf(again)).toBe('小红的')
  await save(again)
  await leave(await openEditor(), '小明的')
})

test('who loses the line as soon as the page is there goes on with the same safety', async () => {
  const page = await context.newPage()
  let isShown = false
  page.once('domcontentloaded', () => (isShown = true))
  await page.route('**/*.js', (route) => (isShown ? route.abort() : route.continue()))
  await page.goto(`${pages.address}editor/`)
  await addButton(page)
  await page.locator('.frame').waitFor()
  await expect.poll(() => listKept(page)).toHaveLength(2)
})

test('what one does in a shared work while the line is broken comes back as a copy', async () => {
  const lines: { close: () => Promise<void> }[] = []
  let isBroken = false
  await context.routeWebSocket('**/collaborate/**', (line) => {
    if (isBroken) void line.close()
    else lines.push(line, line.connectToServer())
  })
  const page = await openEditor()
  await nameWork(page, '班级')
  await press(page, '一起编辑')
  await page.getByRole('link', { name: '先自己开一个窗口试试' }).waitFor()
  await page.keyboard.press('Escape')
  await page.getByText('已保存').waitFor()
  const { search } = new URL(page.url())
  const friend = await pages.browser.newPage()
  await friend.goto(`${pages.address}editor/${search}`)
  await friend.locator('.tile').first().waitFor()

  isBroken = true
  for (const line of lines) void line.close()
  await addButton(page)
  await addButton(page)
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await crash(page)
  await addButton(friend)

  isBroken = false
  const again = await openEditor(search)
  await press(again, '打开副本')
  await expect.poll(() => titleOf(again)).toBe('班级-副本')
  expect(await countWidgets(again)).toBe(2)
  await save(again)
  expect(new URL(again.url()).search).not.toBe(search)
  expect(await countWidgets(friend)).toBe(1)
  await friend.close()
})

test('who leaves his changes behind by a link is asked once', async () => {
  const page = await openEditor()
  await addButton(page)
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await page.getByText('Tovi', { exact: true }).click()
  await page.getByRole('link', { name: '新的作品', exact: true }).click()
  await press(page, '不保存，直接打开')
  await expect.poll(() => countWidgets(page)).toBe(0)
  await expect.poll(() => listKept(page)).toEqual([])
})

test('changes that somebody has left behind count as unsaved when the browser brings them back', async () => {
  const page = await openEditor()
  await addButton(page)
  await save(page)
  await addButton(page)
  // As after "back" in a browser that has kept the page as it was.
  await page.route('**/editor/', (route) => route.fulfill({ status: 204 }))
  await page.getByText('Tovi', { exact: true }).click()
  await page.getByRole('link', { name: '新的作品', exact: true }).click()
  await press(page, '不保存，直接打开')
  await expect.poll(() => listKept(page)).toEqual([])
  await page.evaluate(() => window.dispatchEvent(new PageTransitionEvent('pageshow')))
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await save(page)
})

test('who has taken back all that he changed is not asked about it', async () => {
  const page = await openEditor()
  await addButton(page)
  await save(page)
  await nameWork(page, '猫')
  await nameWork(page, '新的作品')
  await expect.poll(() => listKept(page)).toHaveLength(2)
  const { search } = new URL(page.url())
  await crash(page)
  const again = await openEditor(search)
  await expect.poll(() => listKept(again)).toEqual([])
})

test('a work that the device could only keep in part is not offered', async () => {
  const whole = await openEditor()
  await nameWork(whole, '全部')
  await expect.poll(() => listKept(whole)).toHaveLength(2)
  const page = await context.newPage()
  await page.addInitScript(() => {
    const put = Reflect.get(IDBObjectStore.prototype, 'put') as IDBObjectStore['put']
    IDBObjectStore.prototype.put = function (record) {
      if (record.content.blocks) throw new DOMException('', 'QuotaExceededError')
      return put.call(this, record)
    }
  })
  await page.goto(`${pages.address}editor/`)
  await nameWork(page, '一半')
  await expect.poll(() => listKept(page)).toHaveLength(3)
  await crash(whole)
  await crash(page)
  await offerOf(await openEditor(), '全部').waitFor()
})

const noRoom = () => {
  IDBObjectStore.prototype.put = () => {
    document.body.dataset.tried = ''
    throw new DOMException('', 'QuotaExceededError')
  }
}
const neverOpens = () => {
  indexedDB.open = () => {
    document.body.dataset.tried = ''
    return {} as IDBOpenDBRequest
  }
}
test.each([
  ['has no room', noRoom],
  ['never opens', neverOpens],
])('where the storage %s, one builds and saves without hearing of it', async (_, refuse) => {
  await context.addInitScript(refuse)
  const page = await openEditor()
  const failures: unknown[] = []
  page.on('pageerror', (error) => failures.push(error))
  await addButton(page)
  await page.locator('[data-tried]').waitFor()
  await addButton(page)
  await save(page)
  expect(await page.locator('.toasts').innerText()).toBe('')
  expect(await page.locator('.tovi-dialog').count()).toBe(0)
  expect(failures).toEqual([])
})

test('a lost work that is opened again stays safe where the storage has no room for two', async () => {
  const page = await openEditor()
  await addButton(page)
  await nameWork(page, '大作品')
  await expect.poll(() => listKept(page)).toHaveLength(2)
  await crash(page)
  await context.addInitScript(() => {
    const original = Object.getOwnPropertyDescriptors(IDBObjectStore.prototype)
    let isFull = true
    IDBObjectStore.prototype.delete = function (key) {
      isFull = false
      return original.delete.value!.call(this, key)
    }
    IDBObjectStore.prototype.put = function (value) {
      if (isFull) throw new DOMException('', 'QuotaExceededError')
      document.body.dataset.kept = ''
      return original.put.value!.call(this, value)
    }
  })
  const again = await openEditor()
  await press(again, '打开')
  await again.locator('[data-kept]').waitFor()
  await expect.poll(() => listKept(again)).toHaveLength(2)
})
