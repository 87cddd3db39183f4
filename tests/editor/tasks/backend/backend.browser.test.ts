/*
 * Sends the editor's requests to a test service in a real browser and checks what comes back or is
 * thrown. The service keeps works, builds and the session between requests, and its log of
 * requests shows what was sent. With `services.fail` a test sets the answer to a coming request of
 * one route, which allows refusals, broken answers and silence. Refusals often arrive with HTTP
 * status 200, so many cases turn on the code inside the body.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { environmentConfig } from '#base/settings.ts'
import {
  compilePreview,
  getApkInfo,
  getAppBuildProgress,
  getLatestApkInfo,
  startAppBuild,
  stopAppBuild,
} from '#editor/tasks/backend/appBuilds.ts'
import { publishWork, publishWorkToH5 } from '#editor/tasks/backend/publishing.ts'
import {
  createCloudStorageDict,
  listCloudStorageDicts,
  migrateCloudStorageDicts,
  renameCloudStorageDict,
} from '#editor/tasks/backend/storageDictionaries.ts'
import { getUserWidgetList, reportWidgetUsage } from '#editor/tasks/backend/userWidgets.ts'
import { getWorkToken, loadWork, saveProject, updateProject } from '#editor/tasks/backend/works.ts'
import type { ComponentRecord } from '#work/componentRecords.ts'
import { registerComponents, WidgetCategory } from '#work/componentRegistry.ts'

import { packagedWork } from '../../../player/openWork.ts'
import { startServices } from '../../../services.ts'

/**
 * Awaited at the top level, so the service is up before any test sends a request.
 */
const services = await startServices()
const logged = vi.spyOn(console, 'error').mockReturnValue(undefined)
beforeEach(() => void logged.mockClear())

const work = { name: '钟', kzbUrl: 'http://files/1.json', coverUrl: 'http://files/1.png' }
const save = () => saveProject({ ...work, sourceTag: 1 })
const WORKS = '/velamin/web/work'

test('a work is kept under a text as id, changed and published', async () => {
  const id = await save()
  expect(id).toEqual(expect.any(String))
  await updateProject({ id, ...work, name: '大钟' })
  const published = { workId: id, name: '', description: '', operation: '', coverUrl: '' }
  // The empty name given for publishing does not overwrite the work's own: `大钟` from the update is
  // still loaded below, now together with `kzbc_url`.
  await publishWork({ ...published, kzbcUrl: 'http://files/2.json', playerUrl: '' })
  expect(await loadWork(id)).toMatchObject({
    code: 200,
    data: { name: '大钟', kzb_url: work.kzbUrl, kzbc_url: 'http://files/2.json' },
  })
  // A work that does not exist has no token and yields null instead of an error.
  expect([await getWorkToken(id), await getWorkToken('7')]).toEqual([expect.any(String), null])
  expect(await loadWork('7')).toMatchObject({ code: 40500103, data: null })
})

test('what the service refuses never counts as done', async () => {
  const setSession = (isSignedIn: boolean) =>
    fetch(`${environmentConfig.serverHost}/session`, {
      method: 'PUT',
      body: JSON.stringify({ isSignedIn }),
    })
  // The session is kept by the service, not by this page. It has to be set back to true, or all
  // later requests would be refused as well.
  await setSession(false)
  await expect(save()).rejects.toThrow('USER_NOT_LOGIN')
  await expect(updateProject({ id: '100001', ...work })).rejects.toThrow('USER_NOT_LOGIN')
  await setSession(true)

  await expect(updateProject({ id: '7', ...work })).rejects.toThrow('UPDATE_PROJECT_ERROR')
  // The HTTP status says success and only the code in the body says failure; a check of the status
  // alone would report the work as saved.
  await services.fail(`POST ${WORKS}`, { status: 200, body: { code: 500, msg: '' } })
  await expect(save()).rejects.toThrow('SAVE_PROJECT_ERROR')
  await expect(publishWorkToH5('7', '')).rejects.toThrow('作品不存在')
  await services.fail('POST /velamin/web/build', { status: 200, body: { code: 1, msg: '太忙' } })
  // The prepared answer refuses any build, so the package information can be empty.
  await expect(startAppBuild({} as never, packagedWork([]))).rejects.toThrow('太忙')
  await expect(getAppBuildProgress('7')).rejects.toThrow('没有这次打包')
})

test('a build goes on until it is done or stopped, and keeps the packaged work', async () => {
  const packageInfo = { apkName: '钟', apkIcon: '', apkSplash: '', packLabel: '', isCancel: false }
  const packaged = { ...packagedWork([]), id: '100001' }
  const { pack_label: label } = await startAppBuild(packageInfo, packaged)
  const steps = []
  // Each question moves the build of the test service on, so asking five times gives 0, 40, 80 and
  // 100, and then 100 again, as a finished build stays finished.
  for (let count = 0; count < 5; count++) steps.push((await getAppBuildProgress(label)).progress)
  expect(steps).toEqual([0, 40, 80, 100, 100])
  expect(await getLatestApkInfo('100001')).toMatchObject({ pack_label: label, apk_name: '钟' })
  const kept = await fetch((await getApkInfo(label)).url)
  // The kept file went through JSON, which drops undefined fields. The expected value takes the
  // same way, so that only what JSON can hold is compared.
  expect(await kept.json()).toEqual(JSON.parse(JSON.stringify(packaged)))

  // The elements are awaited from left to right, so the progress is asked for after the stop. A
  // stopped build reports -2, though it had reached 100 before.
  expect([await stopAppBuild(label), await getAppBuildProgress(label)]).toEqual([
    true,
    { progress: -2 },
  ])
  expect(await getLatestApkInfo('7')).toBeUndefined()

  expect(await compilePreview('100001', packaged)).toBe(200)
  const preview = await fetch('/editor/service/compile?id=100001')
  expect(await preview.json()).toMatchObject({ blockCode: packaged.blockCode })
})

test("a lost answer ends a request after its time, and others' turn comes", async () => {
  await services.fail('GET /velamin/web/token', 'silence')
  // The clock has to be faked before the request starts, so that its time limit hangs on the fake
  // clock and 20 seconds pass at once. The real clock is back before the rejection is awaited.
  vi.useFakeTimers()
  const token = getWorkToken('1')
  vi.advanceTimersByTime(20_000)
  vi.useRealTimers()
  await expect(token).rejects.toThrow('aborted')
})

test('dictionaries of storage widgets: ids are texts, and refusals reach the log or the caller', async () => {
  const path = '/velamin/webdb/admin/dict'
  const reply = (body: object) => ({ status: 200, body })
  // The service sends the id as the number 3, and the caller gets the text `'3'`.
  await services.fail(`GET ${path}`, reply({ code: 200, data: [{ id: 3, name: 'a' }] }))
  expect(await listCloudStorageDicts()).toEqual([{ id: '3', name: 'a' }])

  const told: unknown[] = []
  // A refused list is reported to the user by a message posted to the window. Such messages arrive
  // in a later turn, hence the polling below.
  window.addEventListener('message', ({ data }) => told.push(data.data.message))
  await services.fail(`GET ${path}`, reply({ code: 40400901, msg: '数量已满' }))
  expect(await listCloudStorageDicts('9')).toBeUndefined()
  await expect.poll(() => told).toEqual(['数量已满'])

  await services.fail(`POST ${path}`, { status: 500 })
  // Unlike the list, which yields undefined when refused, creating a dictionary throws, so its
  // caller has to handle the failure.
  await expect(createCloudStorageDict('a')).rejects.toThrow('网络错误')
  expect(await renameCloudStorageDict('3', 'b')).toBe(true)
  // The result has one entry for each id, and the fourth argument travels as `work_id` in the
  // query.
  expect(await migrateCloudStorageDicts(['3', '4'], 2, 0, '9')).toEqual([true, true])
  const [last] = (await services.requests()).slice(-1)
  expect(last).toMatchObject({ path: `${path}/migrate`, query: 'work_id=9' })
})

test('uses of widgets are counted by type and origin, for guests under one id', async () => {
  const types = ['BUTTON', 'EXTENSION_CLOCK', 'UNSAFE_EXTENSION_CLOCK']
  // Visibility decides `widget_type`: the visible button counts as 1, the two invisible extensions
  // as 2.
  const records = types.map((type) => ({ type, isInvisibleWidget: type !== 'BUTTON' }))
  registerComponents(WidgetCategory.UI, records as ComponentRecord[])
  for (const type of [...types, 'UNKNOWN']) reportWidgetUsage(type)
  reportWidgetUsage('BUTTON', 5)

  const counted = async () =>
    (await services.requests())
      .filter(({ path }) => path === '/data-center/widget')
      .map(({ body }) => JSON.parse(body))
  // Reporting returns before its request has arrived, so the log is polled. Five calls make four
  // requests, because `UNKNOWN` is not registered and sends nothing.
  await expect.poll(counted).toHaveLength(4)
  const reports = await counted()
  const rows = reports.map((one) => `${one.widget_code} ${one.widget_type} ${one.source_type}`)
  // The set merges the two reports of `BUTTON`. The prefix `EXTENSION_` is cut from the code,
  // `UNSAFE_EXTENSION_` is kept, and the last number tells the three origins apart.
  expect(new Set(rows)).toEqual(new Set(['BUTTON 1 1', 'CLOCK 2 2', 'UNSAFE_EXTENSION_CLOCK 2 3']))
  const users = new Set(reports.map((one) => one.user_id))
  // Three reports without a user share one id; the fourth carries the 5 as a text.
  expect([users.size, users.has('5')]).toEqual([2, true])
})

test('a user finds the widgets that they have made', async () => {
  const [widget] = await getUserWidgetList(1, 20)
  expect(widget).toMatchObject({ type: 'LUCKY_WHEEL', isInvisibleWidget: false })
  // The record alone is not enough: its address must also lead to a file that can be fetched.
  expect((await fetch(widget!.cdnUrl)).status).toBe(200)
})
