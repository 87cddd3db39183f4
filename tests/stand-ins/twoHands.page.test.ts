import type { Page } from 'playwright'
import { afterAll, beforeAll, test } from 'vitest'
import type { Tamber } from '#editor/editor.ts'
import { block, text } from '../../samples/source/savedBlocks.ts'
import { projectWith, withBlocks } from '../editor/tasks/smallProject.ts'
import { defineFunction, parameter } from '../editor/coedit/blocks/savedFunctions.ts'
import { startPages } from './startPages.ts'

let pages: Awaited<ReturnType<typeof startPages>>
beforeAll(async () => { pages = await startPages() }, 60_000)
afterAll(() => pages.stop())
declare const tamber: typeof Tamber
const out = '/tmp/h/blocks/out/'
const wait = (ms: number) => new Promise((r) => setTimeout(r, ms))

async function expose(page: Page) {
  await page.locator('.tamberDraggable').first().waitFor()
  await page.addScriptTag({ type: 'module', content: "import { Tamber } from '/editor/editor.js'; window.tamber = Tamber" })
  await page.waitForFunction(() => 'tamber' in window)
}
const read = (page: Page) => page.evaluate(() => {
  const show = (b: any): string => `${b.is_shadow() ? '~' : ''}${b.type.replace('procedures_2_', '')}${b.disabled ? '!' : ''}(${b.inputList.flatMap((i: any) => [...i.fieldRow.filter((f: any) => f.name && f.get_value).map((f: any) => `${f.name}=${f.get_value()}`), i.connection?.targetBlock() ? `${i.name}: ${show(i.connection.targetBlock())}` : i.connection ? `${i.name}: -` : '']).filter(Boolean).join(', ')})${b.get_next_block?.() ? ` > ${show(b.get_next_block())}` : ''}`
  return tamber.mainWorkspace!.get_top_blocks().map((b: any) => `${b.id}@${b.get_relative_to_surface_xy().map(Math.round)} ${show(b)}`).sort()
})
const place = (page: Page, id: string, input?: string) => page.evaluate(([blockId, name]) => {
  const found = tamber.mainWorkspace!.get_block_by_id(blockId!)!
  if (!name) { const { left, top } = found.svg_path.getBoundingClientRect(); return [left + 6, top + 12] as const }
  const { x, y, width, height } = found.get_input_target_block(name)!.svg_group.getBoundingClientRect()
  return [x + width / 2, y + height / 2] as const
}, [id, input])
const button = (page: Page, id: string, index: number) => page.evaluate(([blockId, at]) => {
  const found = tamber.mainWorkspace!.get_block_by_id(blockId as string)!
  const fields = found.get_input('PROCEDURES_2_DEFNORETURN_MUTATOR')!.fieldRow
  const { x, y, width, height } = (fields[at as number] as any).field_group.getBoundingClientRect()
  return [x + width / 2, y + height / 2] as const
}, [id, index] as const)

test('hands', async () => {
  const open = async () => {
    const context = await pages.browser.newContext({ viewport: { width: 1280, height: 800 } })
    const page = await context.newPage()
    page.on('console', (m) => { if (['error', 'warning'].includes(m.type()) && !m.text().includes('ERR_') ) console.log(page === ann ? 'ANN' : 'BEN', m.type(), m.text().slice(0, 300)) })
    page.on('pageerror', (e) => console.log('PAGEERROR', e.message))
    return page
  }
  let ann!: Page
  ann = await open()
  const json = withBlocks(
    { ...defineFunction('JUMP', parameter('高', 'HIGH')), more: { id: 'JUMP', location: [20, 20], mutation: '<mutation><arg name="PARAMS0"></arg></mutation>' } },
    block('console_log', { VALUE: text('你好') }, { id: 'PRINT', location: [20, 200] }),
    block('sleep', { SECONDS: 1 }, { id: 'W', location: [20, 300] }),
    block('math_operation', { A: 1, B: 2 }, { id: 'SUM', location: [20, 400] }),
  )
  await ann.goto(pages.address)
  await ann.getByLabel('打开作品文件…').setInputFiles({ name: 'work.json', mimeType: 'application/json', buffer: Buffer.from(JSON.stringify(projectWith([], json))) })
  await expose(ann)
  await ann.getByRole('button', { name: '一起编辑', exact: true }).click()
  await ann.getByText('先自己开一个窗口试试').waitFor()
  const id = new URL(ann.url()).searchParams.get('workId')
  await ann.screenshot({ path: `${out}ann0.png` })
  await ann.keyboard.press('Escape')
  const ben = await open()
  await ben.goto(`${pages.address}editor/?workId=${id}&user=friend`)
  await expose(ben)
  await ben.screenshot({ path: `${out}ben0.png` })
  const both = async (title: string) => {
    await wait(700)
    const [one, other] = [await read(ann), await read(ben)]
    const same = JSON.stringify(one) === JSON.stringify(other)
    console.log(`=== ${title}: ${same ? 'same' : 'DIFFERENT'}\n${one.join('\n')}${same ? '' : '\n--- ben\n' + other.join('\n')}`)
    await ann.screenshot({ path: `${out}ann.png` }); await ben.screenshot({ path: `${out}ben.png` })
  }
  const click = async (page: Page, at: readonly [number, number]) => page.mouse.click(...at)
  const findCall = (page: Page, index = 0) => page.evaluate((i) => tamber.mainWorkspace!.get_all_blocks().filter((b: any) => b.type.includes('call'))[i]?.id, index)
  // ben takes a call out of the drawer
  await ben.mouse.click(52, 500)
  await wait(400)
  const spot = await ben.evaluate(() => {
    const found = tamber.mainWorkspace!.get_flyout()!.get_workspace().get_top_blocks().find((b: any) => b.type.includes('callno'))!
    const { left, top } = (found as any).svg_path.getBoundingClientRect(); return [left + 6, top + 12] as const })
  await ben.mouse.move(...spot); await ben.mouse.down(); await ben.mouse.move(500, 300, { steps: 5 }); await ben.mouse.move(520, 320, { steps: 3 }); await ben.mouse.up()
  await both('a call from the drawer')
  const call = (await findCall(ben))!
  // 1 ben types into the argument while ann adds a parameter
  await click(ben, (await place(ben, call, 'ARG0')) as any)
  await ben.keyboard.type('12')
  await click(ann, await button(ann, 'JUMP', 1))
  await wait(300)
  await ann.keyboard.type('远'); await ann.keyboard.press('Enter')
  await wait(600)
  await ben.keyboard.type('3')
  await ben.screenshot({ path: `${out}typing1.png` })
  await ben.keyboard.press('Enter')
  await both('ben types 123 while ann adds a parameter')
  // 2 ben types into second arg while ann removes it
  await click(ben, (await place(ben, call, 'ARG1')) as any)
  await ben.keyboard.type('77')
  await click(ann, await button(ann, 'JUMP', 0))
  await wait(600)
  await ben.keyboard.type('8'); await ben.keyboard.press('Enter')
  await both('ben types 778 into an argument that ann removes')
  await ann.locator('[aria-label=撤销]').click()
  await both('ann takes the removal back')
  // 3 ben drags SUM into ARG1, ann removes the parameter meanwhile
  await ben.mouse.move(...(await place(ben, 'SUM'))); await ben.mouse.down()
  const target = (await place(ben, call, 'ARG1')) as any
  await ben.mouse.move(target[0] - 10, target[1] - 5, { steps: 8 })
  await click(ann, await button(ann, 'JUMP', 0))
  await wait(600)
  await ben.mouse.move(target[0] - 8, target[1] - 3, { steps: 2 })
  await ben.screenshot({ path: `${out}drag.png` })
  await ben.mouse.up()
  await both('ben drops a sum where ann has removed the argument')
  await ann.locator('[aria-label=撤销]').click()
  await both('ann undoes')
  await ben.mouse.move(...(await place(ben, 'SUM'))); await ben.mouse.down()
  const t2 = (await place(ben, call, 'ARG0')) as any
  await ben.mouse.move(t2[0] - 10, t2[1] - 5, { steps: 8 }); await ben.mouse.up()
  await both('ben drops the sum into ARG0')
  // 4 ben drags the call while ann renames the function
  await ben.mouse.move(...(await place(ben, call))); await ben.mouse.down(); await ben.mouse.move(400, 500, { steps: 8 })
  const name = await ann.evaluate(() => { const { x, y, width, height } = (tamber.mainWorkspace!.get_block_by_id('JUMP')!.get_field('NAME') as any).field_group.getBoundingClientRect(); return [x + width / 2, y + height / 2] as const })
  await click(ann, name); await wait(300); await ann.keyboard.press('Control+a'); await ann.keyboard.type('飞'); await ann.keyboard.press('Enter')
  await wait(600)
  await ben.mouse.move(420, 520, { steps: 3 }); await ben.mouse.up()
  await both('ben drags the call while ann renames its function')
  // 5 ann deletes the function while ben types in W
  await click(ben, (await place(ben, 'W', 'SECONDS')) as any); await ben.keyboard.type('4')
  await click(ann, (await place(ann, 'JUMP')) as any); await ann.keyboard.press('Delete')
  await wait(600)
  await ben.keyboard.type('2'); await ben.keyboard.press('Enter')
  await both('ann deletes the function while ben types 42')
  await ann.locator('[aria-label=撤销]').click()
  await both('ann undoes the deletion')
  for (let i = 0; i < 3; i++) { await ben.locator('[aria-label=撤销]').click(); await both(`ben undoes ${i}`) }
  for (let i = 0; i < 3; i++) { await ben.locator('[aria-label=重做]').click(); await wait(300) }
  await both('ben redoes')
  for (let i = 0; i < 2; i++) { await ann.locator('[aria-label=撤销]').click(); await wait(300) }
  await both('ann undoes 4')
  for (let i = 0; i < 2; i++) { await ann.locator('[aria-label=重做]').click(); await wait(300) }
  await both('ann redoes 4')
  await ann.keyboard.press('Control+s'); await ann.getByText('已保存').waitFor()
  for (const page of [ben, ann]) { await page.reload(); await expose(page) }
  await both('after reload')
}, 180_000)
