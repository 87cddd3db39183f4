import { expect, test, vi } from 'vitest'

import { coEditSession } from '#editor/coedit/session.ts'
import { startEditor } from '#editor/startEditor.ts'
import { dispatchAndWait, editorStore, editorTasks } from '#editor/store/editorStore.ts'
import type { UserInfo } from '#editor/store/records.ts'
import { addImageFromFile } from '#editor/store/widgets/imageFiles.ts'
import { loadedWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'

import { startServices } from '../../services.ts'
import { open, projectWith } from './smallProject.ts'

const services = await startServices()
startEditor()
vi.spyOn(console, 'log').mockReturnValue(undefined)

const getState = () => editorStore.getState()
const setUser = (payload: UserInfo | null) =>
  dispatchAndWait({ type: 'ASYNC_SET_USER_INFO', payload })
const user = { id: 5, nickname: '小满' }

test('lessons and templates come from the service, and stay when it fails', async () => {
  const fetchLists = () =>
    Promise.allSettled([
      dispatchAndWait({ type: 'ASYNC_GET_COURSE_LIST', payload: undefined }),
      dispatchAndWait({ type: 'ASYNC_GET_TEMPLATE_LIST', payload: undefined }),
    ])
  const answer = (path: string, body: object) =>
    services.fail(`GET /velamin/${path}/list`, { status: 200, body })
  const lesson = { id: 1, kzb_url: 'http://k', video_url: 'http://v', course_intro: '第一课' }
  const sample = {
    id: 7,
    name: '钟',
    gif_url: 'http://g',
    preview_url: 'http://p',
    kzb_url: 'http://k',
  }
  const lists = () => [getState().common.courseList, getState().common.templateList]
  const told = [
    [{ id: 1, kzbUrl: 'http://k', videoUrl: 'http://v', courseIntro: '第一课' }],
    [{ id: '7', name: '钟', gif: 'http://g', image: 'http://p', kzbUrl: 'http://k' }],
  ]
  await answer('primary-course', { code: 200, data: { items: [lesson] } })
  await answer('sample', { code: 200, data: { items: [sample] } })
  await fetchLists()
  expect(lists()).toEqual(told)

  await answer('primary-course', { code: 200 })
  await services.fail('GET /velamin/sample/list', { status: 502 })
  expect((await fetchLists()).map(({ status }) => status)).toEqual(['rejected', 'rejected'])
  expect(lists()).toEqual(told)

  await answer('primary-course', { code: 500 })
  await answer('sample', { code: 200, data: { items: [] } })
  await fetchLists()
  expect(lists()).toEqual([[], []])

  await fetchLists()
  expect(lists().map(({ length }) => length)).toEqual([1, 1])
})

test('what came before signing in is uploaded then, after the data of a file from the disk is copied', async () => {
  await setUser(null)
  await open({ json: projectWith() })
  const image = addImageFromFile(new File(['a'], 'cat.png', { type: 'image/png' }))
  loadedWidgetMap.set('CLOUD_SPACE_DICT_WIDGET_1', {} as WidgetRecord)
  const copyData = vi.fn<() => void>(() => expect(image.cdnUrl).toBe(''))
  const task = editorTasks.get('ASYNC_INITIAL_CLOUD_SPACE_DATA')!
  editorTasks.set('ASYNC_INITIAL_CLOUD_SPACE_DATA', copyData)
  await setUser(user)
  expect(copyData).toHaveBeenCalledTimes(1)
  await expect.poll(() => image.cdnUrl).toMatch(/^http/)
  loadedWidgetMap.clear()
  await setUser(user)
  expect(copyData).toHaveBeenCalledTimes(1)
  editorTasks.set('ASYNC_INITIAL_CLOUD_SPACE_DATA', task)
})

test('who signs out leaves nothing open, for nobody', async () => {
  await setUser(user)
  await open({ json: projectWith() })
  editorStore.dispatch({ type: 'SET_COLL_WORK_ID', payload: { id: '9' } })
  const disconnect = vi.spyOn(coEditSession, 'disconnect')
  await setUser(null)
  expect(disconnect).toHaveBeenCalled()
  await expect.poll(() => getState().common.isProjectFinishedOpen).toBe(true)
  expect(getState().project.title).toBe('新的作品')
  expect(getState().oTState.collWorkId).toBeNull()
  expect(getState().common).toMatchObject({ userInfo: null, userInfoFetchDone: true })
})
