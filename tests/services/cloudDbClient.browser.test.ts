import { expect, test, vi } from 'vitest'

import {
  clearCloudTable,
  countCloudTableRows,
  deleteCloudTableRows,
  getCloudTableColumns,
  insertCloudTableRow,
  listCloudTableRows,
  selectCloudTableRows,
  updateCloudTableRows,
} from '#services/cloudDbClient.ts'
import { setCloudAuthContext } from '#services/cloudHeaders.ts'
import {
  countCloudDbRows,
  deleteCloudDbRows,
  insertCloudDbRow,
  selectCloudDbRows,
  updateCloudDbRows,
} from '#services/legacyCloudDbClient.ts'

import { refusal, startServices } from '../services.ts'

const services = await startServices()
setCloudAuthContext({ authorization: 'secret' })

const lastRequest = async () => (await services.requests()).pop()!

const RUNTIME = '/velamin/clouddb/runtime/7/'

/** The service refuses whatever isn't signed as it should be. */
test('rows of a table are stored, changed, found, counted and removed', async () => {
  await insertCloudTableRow(7, ['小雨', '30', 'true'])
  await insertCloudTableRow(7, ['大山', '9', 'false'])
  expect(await lastRequest()).toMatchObject({
    body: '{"values":["大山","9","false"]}',
    headers: { env: '1', 'x-velamin-authorization': 'secret' },
  })
  await updateCloudTableRows(7, '72', 'LT', 10, '71', 5)
  expect((await lastRequest()).body).toBe(
    '{"querys":{"querys":[{"column_id":"72","op":"LT","value":"10"}]},"values":[{"column_id":"71","value":"5"}]}',
  )
  expect(await listCloudTableRows(7)).toEqual([
    { rowId: 1, 71: '小雨', 72: '30', 73: 'true' },
    { rowId: 2, 71: '5', 72: '9', 73: 'false' },
  ])
  const found = await selectCloudTableRows(7, '72', 'EQ', 30)
  expect((await lastRequest()).body).toBe(
    '{"querys":{"querys":[{"op":"EQ","column_id":"72","value":30}]}}',
  )
  expect(found?.records).toMatchObject([{ values: { 71: '小雨' } }])
  await deleteCloudTableRows(7, '72', 'EQ', 30)
  expect((await lastRequest()).body).toContain('"value":"30"')
  expect([await countCloudTableRows(7, 'row'), await countCloudTableRows(7, 'column')]).toEqual([
    1, 3,
  ])
  await clearCloudTable(7)
  expect((await lastRequest()).headers).not.toHaveProperty('env')
  expect(await countCloudTableRows(7, 'row')).toBe(0)
  expect(await getCloudTableColumns([7, 7])).toMatchObject(
    Array(2).fill({ columns: [{ name: '姓名' }, { id: '72' }, { type: 'boolean' }] }),
  )
})

test('the older client sends values as they are, and signs their texts', async () => {
  await insertCloudDbRow('7', ['小雨', 30, true])
  await updateCloudDbRows('7', '72', 'EQ', 30, '72', 31)
  expect((await lastRequest()).body).toBe(
    '{"querys":{"querys":[{"column_id":"72","op":"EQ","value":30}]},"values":[{"column_id":"72","value":31}]}',
  )
  expect((await selectCloudDbRows('7', '72', 'EQ', 31))?.records).toHaveLength(1)
  expect((await lastRequest()).body).toBe(
    '{"querys":{"querys":[{"op":"EQ","column_id":"72","value":31}]}}',
  )
  await deleteCloudDbRows('7', '72', 'EQ', 31)
  expect((await lastRequest()).body).toContain('"value":31')
  expect(await countCloudDbRows('7', 'row')).toBe(0)
  // Every value has its column here: the reply's text is that of the service.
  expect(await insertCloudDbRow('7', ['a', 1, true, 'b'])).toBe('插入数据与列属性不匹配')
})

const select = () => selectCloudTableRows(7, '71', 'EQ', 'a')
const selectOlder = () => selectCloudDbRows(7, '71', 'EQ', 'a')
const remove = () => deleteCloudTableRows(7, '71', 'EQ', 'a')

test.each([
  [
    'a select, our text for the code',
    select,
    'POST select',
    refusal(40400916, 'x'),
    '{"msg":"行为空或不存在","code":40400916}',
  ],
  [
    'a select, no text for the code',
    select,
    'POST select',
    refusal(1, 'x'),
    '{"msg":"network error","code":1}',
  ],
  [
    'a delete, its own text',
    remove,
    'PUT delete',
    refusal(40400916, 'x'),
    '{"msg":"x","code":40400916}',
  ],
  [
    'an older select, its own text',
    selectOlder,
    'POST select',
    refusal(40400916, 'x'),
    '{"msg":"x","code":40400916}',
  ],
  [
    'status 403',
    remove,
    'PUT delete',
    { status: 403, body: { msg: 'x', code: 5 } },
    '{"msg":"x","code":5}',
  ],
  ['status 500', remove, 'PUT delete', { status: 500 }, '{"msg":"服务器错误","code":"E0"}'],
  ['a lost connection', remove, 'PUT delete', 'drop', 'Network Error'],
  ['a row list, the bare text', () => listCloudTableRows(7), 'GET list', refusal(5, 'x'), 'x'],
] as const)('a refusal of %s', async (_, call, request, failure, message) => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  await services.fail(request.replace(' ', ` ${RUNTIME}`), failure)
  await expect(call()).rejects.toHaveProperty('message', message)
  expect(error.mock.calls.join()).not.toMatch(/secret|sign/)
})
