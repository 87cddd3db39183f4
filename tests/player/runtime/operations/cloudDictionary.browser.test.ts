import { beforeEach, expect, test } from 'vitest'

import type { Failure } from '../../../../stand-ins/services/trials.ts'
import { refusal, shortenNextTimeLimit, startServices } from '../../../services.ts'
import { openWork, runAndHear, watchLog, widgetRecord } from '../../openWork.ts'

const services = await startServices()

beforeEach(() => {
  openWork([
    widgetRecord({ id: 'CLOUD_SPACE_DICT_WIDGET_1', attributes: { cloudDictId: 3 } }),
    widgetRecord({ id: 'CLOUD_SPACE_DICT_WIDGET_0', attributes: { cloudDictId: 0 } }),
  ])
})

test('a dictionary keeps every value as a text', async () => {
  expect(
    await runAndHear(`
      const id = 'CLOUD_SPACE_DICT_WIDGET_1'
      await Tovi.cloudDictSetKeyValue(id, 12, { a: [1] }, ...both)
      await Tovi.cloudDictSetKeyValue(id, 'k'.repeat(150), 3.5, ...both)
      await Tovi.cloudDictSetKeyValue(id, 'n', null, ...both)
      await Tovi.cloudDictGetValueByKey(id, '12', ...both)
      await Tovi.cloudDictGetKeyCount(id, ...both)
      await Tovi.cloudDictDeleteKey(id, 'k'.repeat(150), ...both)
      await Tovi.cloudDictGetAllKey(id, ...both)
      await Tovi.cloudDictClearData(id, ...both)
      heard.push(await Tovi.cloudDictGetKeyCount(id, (count) => count + 1))`),
  ).toEqual([
    ['done'],
    ['done'],
    ['done'],
    ['done', '{"a":[1]}'],
    ['done', 3],
    ['done'],
    ['done', ['12', 'n']],
    ['done'],
    1,
  ])
})

const DICT = '/velamin/webdb/try/dict/3/'

test.each<[string, string, string, string?, Failure?]>([
  [`cloudDictSetKeyValue(id, true, 1`, 'SETTER', '嵌入积木的返回值不是字符串类型'],
  [`cloudDictSetKeyValue(id, 'k'.repeat(151), 1`, 'SETTER', '超出key长度限制（150个字符）'],
  [`cloudDictSetKeyValue(id, 'k', 'v'.repeat(2001)`, 'SETTER', '超出value长度限制（2k个字符）'],
  [`cloudDictDeleteKey(id, 'DROPDOWN_PLACEHOLDER_OPTION_VALUE'`, 'DELETE', '未选择key'],
  [`cloudDictClearData('CLOUD_SPACE_DICT_WIDGET_0'`, 'CLEAR', '未绑定数据源'],
  [`cloudDictGetValueByKey(id, 'none'`, 'QUERY', '键不存在'],
  [`cloudDictSetKeyValue(id, 'k', 1`, 'SETTER', '容量已达上限', 'POST set', refusal(40400914, 'x')],
  [`cloudDictSetKeyValue(id, 'k', 1`, 'SETTER', '服务器错误', 'POST set', refusal(500, '')],
  [`cloudDictGetAllKey(id`, 'QUERY', 'x', 'GET keys', { status: 403, body: { msg: 'x' } }],
  [`cloudDictGetAllKey(id`, 'QUERY', '网络异常', 'GET keys', 'drop'],
  [`cloudDictGetAllKey(id`, 'QUERY', 'timeout of 5000ms exceeded', 'GET keys', 'silence'],
] as const)(
  '%s) tells the event, the log and the program',
  async (call, kind, text, request, failure) => {
    const log = watchLog()
    if (request) await services.fail(request.replace(' ', ` ${DICT}`), failure!)
    if (failure === 'silence') shortenNextTimeLimit()
    const widgetId = /'(CLOUD\w+)'/.exec(call)?.[1] ?? 'CLOUD_SPACE_DICT_WIDGET_1'
    const target = `${widgetId}_${kind}`
    const heard = await runAndHear(`
    const id = 'CLOUD_SPACE_DICT_WIDGET_1'
    Tovi.onCloudDictError('${target}', hear('event'))
    await Tovi.${call}, ...both)`)
    expect(heard).toEqual([
      ['event', text],
      ['failed', text],
    ])
    expect(log).toMatchObject([{ type: 'error', message: text, widgetId }])
  },
)

test('a widget that the author removed does nothing', async () => {
  const log = watchLog()
  expect(
    await runAndHear(`await Tovi.cloudDictClearData('DROPDOWN_PLACEHOLDER_OPTION_VALUE', ...both)`),
  ).toEqual([])
  expect(log).toEqual([])
})
