import { expect, test } from 'vitest'

import * as databases from '#services/cloudDbAdministration.ts'
import * as space from '#services/cloudSpaceClient.ts'

import { startServices } from '../services.ts'

const services = await startServices()

const rows = { records: [{ record_id: 12, values: { c1: 'a' } }] }
const keys = { items: [{ id: 1, key: 'k', type: 'string' }] }
const reply = (data: unknown, code = 200) => ({ code, msg: 'x', data })
const coded = '{"msg":"x","code":40400926}'

/** What the service is asked, by which call, its data, what the call makes of them, and of a refusal. */
test.each([
  ['GET /webdb/admin/dict type=1', () => space.getCloudDictList(), 'd', 'd', coded],
  ['GET /webdb/admin/dict type=1&work_id=9', () => space.getCloudDictList(9), 'd', 'd', coded],
  [
    'GET /webdb/admin/dict/3 offset=0&limit=1000',
    () => space.getCloudDictDetail(3),
    keys,
    [{ id: 1, key: 'k' }],
    'x',
  ],
  [
    'GET /webdb/v2/admin/3/keys offset=0&limit=1000&work_id=9',
    () => space.getCloudDictKeys(3, 9),
    keys,
    [{ id: 1, key: 'k' }],
    'x',
  ],
  [
    'POST /webdb/v2/admin/reference work_id=9 {"dict_ids":[3,7]}',
    () => space.addCloudDictReferences(9, [3, 7]),
    'd',
    reply('d'),
    coded,
  ],
  [
    'DELETE /webdb/v2/admin/reference/batch work_id=9&dict_ids=3,7',
    () => space.removeCloudDictReferences(9, [3, 7]),
    'd',
    reply('d'),
    coded,
  ],
  [
    'POST /webdb/v2/admin/dict/copyBatch  {"dict_ids":[3,7]}',
    () => space.copyCloudDicts([3, 7]),
    'd',
    'd',
    coded,
  ],
  [
    'GET /clouddb/user/list/detail type=1&work_id=9',
    () => space.getCloudTableList(9),
    'd',
    'd',
    coded,
  ],
  [
    'GET /clouddb/3/data_list offset=0&limit=500',
    () => space.getCloudTableData(3),
    rows,
    [{ rowId: 12, c1: 'a' }],
    'x',
  ],
  [
    'GET /clouddb/v2/3/data_list work_id=9&offset=0&limit=500',
    () => space.getCloudTableDataOfWork(3, 9),
    undefined,
    undefined,
    'x',
  ],
  [
    'POST /clouddb/reference work_id=9 {"db_ids":[3,7]}',
    () => space.addCloudTableReferences(9, [3, 7]),
    'd',
    reply('d'),
    coded,
  ],
  [
    'DELETE /clouddb/reference/batch work_id=9&db_ids=3,7',
    () => space.removeCloudTableReferences(9, [3, 7]),
    'd',
    reply('d'),
    coded,
  ],
  ['POST /clouddb/v2/copy db_ids=3,7 {}', () => space.copyCloudTables([3, 7]), 'd', 'd', coded],
  [
    'GET /clouddb/v2/3/detail offset=0&limit=1000',
    () => space.getCloudTableDetail(3),
    'd',
    'd',
    '{"msg":"数据源不存在","code":40400926}',
  ],
  [
    'GET /clouddb/v2/3/detail offset=0&limit=1000&work_id=9',
    () => space.getCloudTableDetailOfWork(3, 9),
    'd',
    'd',
    '数据源不存在',
  ],
  [
    'POST /clouddb  {"name":"n","work_id":9}',
    () => databases.createCloudDb('n', 9),
    { name: 'n', id: 3, more: 1 },
    { name: 'n', id: 3 },
    { name: '', id: '' },
  ],
  [
    'GET /clouddb/user/list/detail',
    () => databases.getCloudDbListDetail('dev'),
    'd',
    'd',
    undefined,
  ],
  ['GET /clouddb/user/list', () => databases.getCloudDbNames(), 'd', 'd', undefined],
  [
    'POST /clouddb/reference work_id=9 {"db_ids":[3,7]}',
    () => databases.addCloudDbReference([3, 7], 9),
    'd',
    undefined,
    undefined,
  ],
  [
    'DELETE /clouddb/reference db_id=3&work_id=9',
    () => databases.removeCloudDbReference(3, 9),
    'd',
    undefined,
    undefined,
  ],
  [
    'PUT /clouddb/3  {"name":"n"}',
    () => databases.renameCloudDb(3, 'n'),
    { name: 'n' },
    'n',
    undefined,
  ],
  [
    'PUT /clouddb/a%2Fb work_id=9 {"name":"n"}',
    () => databases.renameCloudDb('a/b', 'n', 9),
    { name: 'n' },
    'n',
    undefined,
  ],
  [
    'PUT /clouddb/migrate db_ids=3,7',
    () => databases.migrateCloudDbs([3, 7]),
    'd',
    '',
    'cloudDBPublishError.migrateError',
  ],
])('%s', async (request, call, data, result, refused) => {
  const [method, path] = request.split(' ')
  const route = `${method} /velamin${path}`
  await services.fail(route, { status: 200, body: reply(data) })
  expect(await call()).toEqual(result)
  const sent = (await services.requests()).pop()!
  const query = decodeURIComponent(sent.query)
  expect(`${method} ${path} ${query} ${sent.body}`.trim()).toBe(request)

  await services.fail(route, { status: 200, body: reply(null, 40400926) })
  expect(await call().catch((failure: Error) => failure.message)).toEqual(refused)
})
