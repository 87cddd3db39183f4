import { beforeEach, expect, test } from 'vitest'

import { cloudDictTasks } from '#player/core/cloudDictTasks.ts'
import { initStore } from '#player/core/store.ts'

import { refusal, shortenNextTimeLimit, startServices } from '../../../services.ts'
import { packagedWork, runProgram, watchLog } from '../../openWork.ts'

const services = await startServices()

const run = (text: string) => runProgram(`return (async () => { ${text} })()`)

/** What the host hears of changed data. */
const notices: unknown[] = []
window.addEventListener('message', ({ data }) => {
  if (data?.type === 'PLAYER_DATA_WATCH') notices.push(data.data)
})

beforeEach(() => {
  initStore(packagedWork([]), cloudDictTasks)
  notices.length = 0
})

test('a picture is not stored over what its key has become during the upload', async () => {
  const result = await run(`
    const set = (key, value) => Tovi.setCloudDocumentFieldItem('PICTURES', key, value, '')
    const png = 'data:image/png;base64,iVBORw0KGgo='
    const uploads = ['a', 'b', 'c'].map((key) => set(key, png))
    await Promise.all([set('a', 'newer'), Tovi.removeCloudDocumentFieldItem('PICTURES', 'b', '')])
    await Promise.all(uploads)
    return [
      (await Tovi.getCloudDocumentAllFieldKeys('PICTURES', 'f')).toSorted(),
      await Tovi.getCloudDocumentFieldItem('PICTURES', 'a', 'f'),
    ]`)
  expect(result).toEqual([['a', 'c'], 'newer'])
})

test('a document keeps numbers and texts under keys', async () => {
  const log = watchLog()
  const result = await run(`
    await Tovi.setCloudDocumentFieldItem('DOC', 'a', 0.1, '')
    await Tovi.setCloudDocumentFieldItem('DOC', 5, '你好 & 1+1=2', '')
    await Tovi.setCloudDocumentFieldItem('DOC', 'c', 'data:image/png;base64,iVBORw0KGgo=', '')
    const before = [
      await Tovi.getCloudDocumentFieldItem('DOC', 'a', 'f'),
      await Tovi.getCloudDocumentFieldItem('DOC', '5', 'f'),
      await Tovi.getCloudDocumentFieldItem('DOC', 'c', 'f'),
      await Tovi.getCloudDocumentAllFieldKeys('DOC', 'f'),
      await Tovi.checkIfCloudDocumentFieldKeyExists('DOC', 'a', 'f'),
    ]
    await Tovi.removeCloudDocumentFieldItem('DOC', 'a', '')
    const after = [
      await Tovi.checkIfCloudDocumentFieldKeyExists('DOC', 'a', 'f'),
      await Tovi.getCloudDocumentFieldKeyCount('DOC', 'f'),
    ]
    await Tovi.clearCloudDocumentAllFieldItems('DOC', '')
    return [...before, ...after, await Tovi.getCloudDocumentFieldKeyCount('DOC', 'f')]`)
  const picture = expect.stringMatching(/^http.*\.png\?hash=/)
  expect(result).toEqual([0.1, '你好 & 1+1=2', picture, ['a', '5', 'c'], true, false, 2, 0])
  expect(notices).toEqual(Array(5).fill({ screenId: '', tab: 'cloud', id: 'DOC', value: '' }))
  expect(log).toEqual([])

  const bodies = (await services.requests()).map(({ body }) => body)
  expect(bodies).toContain('{"key":"a","type":"number","value":0.1}')
})

test('a missing key is an answer, and other values than numbers and texts are not sent', async () => {
  const log = watchLog()
  const before = (await services.requests()).length
  const result = await run(`
    Tovi.argsOnCloudDocumentError('DOC', () => { throw new Error('an event') })
    await Tovi.setCloudDocumentFieldItem('DOC', 'a', true, '')
    return [
      await Tovi.checkIfCloudDocumentFieldKeyExists('DOC', 'none', 'f'),
      await Tovi.getCloudDocumentFieldItem('DOC', 'none', 'f'),
    ]`)
  expect(result).toEqual([false, ''])
  expect(log).toMatchObject([
    { message: '%{TOVI_player/cloudStorageInvalidValueType}', values: { key: 'a' } },
    { message: '%{TOVI_player/keyNotExists}', values: { key: 'none' } },
  ])
  expect((await services.requests()).length - before).toBe(2)
})

const NETWORK = '与服务器通讯出现错误时，通讯网络问题'

test.each([
  [
    'getCloudDocumentFieldItem',
    `'k'`,
    'GET getvalue',
    { status: 500 },
    '网络错误',
    '%{TOVI_player/notNetwork}',
    'f',
  ],
  [
    'getCloudDocumentFieldItem',
    `'k'`,
    'GET getvalue',
    refusal(5, ''),
    '服务器错误',
    '%{TOVI_player/keyNotExists}',
    'f',
  ],
  [
    'getCloudDocumentAllFieldKeys',
    '',
    'GET keys',
    'drop',
    '网络错误',
    '网络通讯异常，无法获取所有键或者键值对个数',
    'f',
  ],
  [
    'getCloudDocumentFieldKeyCount',
    '',
    'GET keys',
    { status: 200, body: { code: 200 } },
    '服务器错误',
    undefined,
    'f',
  ],
  [
    'setCloudDocumentFieldItem',
    `'k', 1`,
    'POST set',
    refusal(40400914, '满了'),
    '满了',
    '满了',
    undefined,
  ],
  [
    'setCloudDocumentFieldItem',
    `'k', 1`,
    'POST set',
    refusal(40400914, ''),
    '服务器错误',
    '服务器错误',
    undefined,
  ],
  [
    'setCloudDocumentFieldItem',
    `'k', 1`,
    'POST set',
    'silence',
    NETWORK,
    '%{TOVI_player/notNetwork}',
    undefined,
  ],
  [
    'removeCloudDocumentFieldItem',
    `'k'`,
    'DELETE remove',
    'silence',
    NETWORK,
    '%{TOVI_player/deleteNotNetwork}',
    undefined,
  ],
  [
    'clearCloudDocumentAllFieldItems',
    '',
    'DELETE clear',
    refusal(5, 'x'),
    'x',
    '无法清空所有键值对',
    undefined,
  ],
] as const)(
  '%s(%s): %s fails with %o',
  async (operation, args, request, failure, text, logged, result) => {
    if (failure === 'silence') shortenNextTimeLimit()
    const log = watchLog()
    const id = `DOC${text}${operation}`
    const [method, action] = request.split(' ')
    const path = encodeURI(action === 'clear' ? `clear/${id}` : `${id}/${action}`)
    await services.fail(`${method} /velamin/webdb/try/dict/${path}`, failure)
    const heard = await run(`
    const heard = []
    Tovi.argsOnCloudDocumentError('${id}', (...values) => heard.push(values))
    heard.push(await Tovi.${operation}('${id}', ${args ? args + ',' : ''} 'f'))
    // The store's task still serves others.
    heard.push(await Tovi.getCloudDocumentFieldKeyCount('OTHER', 'f'))
    return heard`)
    expect(heard).toEqual([[text, 'f'], result, 0])
    expect(log.map(({ message }) => message)).toEqual(logged ? [logged] : [])
    expect(notices).toEqual([])
  },
)
