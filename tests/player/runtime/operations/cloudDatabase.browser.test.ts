import { beforeEach, expect, test, vi } from 'vitest'

import { initializeCloudDBWidget } from '#player/operations.ts'

import type { Failure } from '../../../../stand-ins/services/trials.ts'
import { shortenNextTimeLimit, startServices } from '../../../services.ts'
import { packagedWork, runAndHear, watchLog, widgetRecord } from '../../openWork.ts'

const services = await startServices()

beforeEach(() => {
  const columns = [
    { id: 71, name: '姓名' },
    { id: 72, name: '年龄' },
    { id: 73, name: '会员' },
  ]
  const attributes = { cloudDbId: 7, name: '朋友', columns }
  initializeCloudDBWidget(
    packagedWork([widgetRecord({ id: 'CLOUD_DB_WIDGET_1', attributes })]).widgetMap,
  )
})

test('rows come back with the types of their columns, which have ids and names', async () => {
  expect(
    await runAndHear(`
      await Tovi.cloudDBInsert('7', '小雨,30,true', ...both)
      await Tovi.cloudDBInsert(7, ['大山', 0, ''], ...both)
      await Tovi.cloudDBQuery(7, '71', 'NEQ', 'x', ...both)
      await Tovi.cloudDBUpdate(7, '姓名', 'EQ', '大山', '年龄', 9.5, ...both)
      await Tovi.cloudDBDelete(7, 72, 'EQ', 30, ...both)
      await Tovi.cloudDBQuery(7, '姓名', 'NEQ', 'x', ...both)
      await Tovi.cloudDBQueryByCount(7, 'row', ...both)
      heard.push(await Tovi.cloudDBQueryByCount(7, 'column', (count) => count + 1))`),
  ).toEqual([
    ['done'],
    ['done'],
    [
      'done',
      [
        ['小雨', 30, true],
        ['大山', 0, ''],
      ],
    ],
    ['done'],
    ['done'],
    ['done', [['大山', 9.5, '']]],
    ['done', 1],
    4,
  ])
})

test('a row is stored as it was at the call', async () => {
  expect(
    await runAndHear(`
      const row = ['小雨', 1]
      const insertion = Tovi.cloudDBInsert(7, row, ...both)
      row[1] = 2
      await insertion
      await Tovi.cloudDBQuery(7, '姓名', 'EQ', '小雨', ...both)`),
  ).toEqual([['done'], ['done', [['小雨', 1, '']]]])
})

const ROWS = '/velamin/clouddb/runtime/7/'
const refuse = (msg?: string) => ({ status: 200, body: { code: 500, msg } })

test.each<[string, string, string, string?, Failure?]>([
  ['cloudDBInsert(7, 5', '朋友', '插入数据格式错误'],
  [`cloudDBInsert(7, ',,'`, '朋友', '插入空数据错误'],
  [`cloudDBDelete(7, '身高', 'EQ', 1`, '朋友', '所选列不存在'],
  [`cloudDBUpdate(7, '姓名', 'EQ', 1, '身高', 1`, '朋友', '所选列不存在'],
  [`cloudDBInsert(99, 'a'`, '', '数据源不存在'],
  [`cloudDBInsert(7, 'a'`, '朋友', 'x', 'POST insert', refuse('x')],
  [`cloudDBInsert(7, 'a'`, '朋友', '服务器错误', 'POST insert', refuse('')],
  [`cloudDBInsert(7, 'a'`, '朋友', '服务器错误', 'POST insert', refuse()],
  [`cloudDBInsert(7, 'a'`, '朋友', '服务器错误', 'POST insert', { status: 502 }],
  [`cloudDBInsert(7, 'a'`, '朋友', '网络异常', 'POST insert', 'drop'],
  [`cloudDBQueryByCount(7, 'row'`, '朋友', '网络异常', 'GET count', 'silence'],
])('%s) tells the event, the log and the program', async (call, name, text, request, failure) => {
  vi.spyOn(console, 'error').mockReturnValue()
  const log = watchLog()
  if (request) await services.fail(request.replace(' ', ` ${ROWS}`), failure!)
  if (failure === 'silence') shortenNextTimeLimit()
  const heard = await runAndHear(`
    Tovi.onCloudDBError(hear('event'))
    await Tovi.${call}, ...both)`)
  expect(heard).toEqual([
    ['event', name, text],
    ['failed', text],
  ])
  expect(log).toMatchObject([{ type: 'error', message: text, widgetId: '' }])
})

test('the program leaves a loop from the function for the result, which is no failure', async () => {
  const log = watchLog()
  expect(
    await runAndHear(`
      await asyncScheduler.loopFinitely(async () => {
        heard.push('pass')
        await Tovi.cloudDBQueryByCount(7, 'row', async () => asyncScheduler.breakLoop(), hear('failed'))
      }, 3)`),
  ).toEqual(['pass'])
  expect(log).toEqual([])
})

test('a failure of the function for the result is told as one, of no database', async () => {
  const log = watchLog()
  expect(
    await runAndHear(`
      Tovi.onCloudDBError(hear('event'))
      for (const text of ['oh', '']) {
        const fail = async () => { throw new Error(text) }
        await Tovi.cloudDBQueryByCount(7, 'row', fail, hear('failed'))
      }`),
  ).toEqual([
    ['event', '', 'oh'],
    ['failed', 'oh'],
    ['event', '', '服务器错误'],
    ['failed', '服务器错误'],
  ])
  expect(log.map(({ message }) => message)).toEqual(['oh', '服务器错误'])
})
