import { beforeEach, expect, test, vi } from 'vitest'

import { startEditor } from '#editor/startEditor.ts'
import { cacheDataWatchList, dataWatchCacheKey } from '#editor/store/dataWatch/watchedEntries.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getWidgetById } from '#work/editorWidgetMap.ts'

import { widgetRecord } from '../../../player/openWork.ts'
import { startServices } from '../../../services.ts'
import { offerWidgetType } from '../openBlankProject.ts'
import { open, projectWith } from '../smallProject.ts'

const services = await startServices()
startEditor()

const getProject = () => editorStore.getState().project
const save = (isUpdate: boolean) =>
  dispatchAndWait({ type: 'ASYNC_SAVE_PROJECT', payload: { isUpdate } })
const revert = (archiveId: string) =>
  dispatchAndWait({ type: 'ASYNC_REVERT_HISTORY_VERSION', payload: { archiveId } })

/** What the service answers next as the first version. */
function archive(json: object | null): Promise<unknown> {
  const data = { kzb_url: `data:application/json,${encodeURIComponent(JSON.stringify(json))}` }
  const body = { code: 200, msg: '', data }
  return services.fail('GET /velamin/web/work/archive/1', { status: 200, body })
}

vi.spyOn(console, 'log').mockReturnValue(undefined)
beforeEach(
  () => void dispatchEditorAction({ type: 'SET_USER_INFO', payload: { id: 5, nickname: '小满' } }),
)

test('a work goes back to how it was saved before', async () => {
  await open({ json: projectWith([], { title: '一' }) })
  const id = await save(false)
  dispatchEditorAction({ type: 'ASYNC_CHANGE_PROJECT_TITLE', payload: { title: '二' } })
  await save(true)
  await revert('1')
  expect(getProject()).toMatchObject({ id, title: '一' })
  expect(editorStore.getState().common).toMatchObject({
    isProjectModified: false,
    lastSavedTime: undefined,
    commonToastInfo: { message: '回退成功', type: 'success' },
  })
  expect(localStorage.getItem(dataWatchCacheKey())).toBeNull()
  await revert('2')
  expect(getProject().title).toBe('二')
})

test('an actor that one has just added is in a version when the work goes back', async () => {
  offerWidgetType('ACTOR_WIDGET')
  const canvas = widgetRecord({ id: 'CANVAS_WIDGET_1' })
  await open({ json: projectWith([canvas]) })
  await save(false)
  const payload = { widgetId: canvas.id }
  dispatchEditorAction({ type: 'ASYNC_INSERT_ACTOR_WIDGET', payload })
  const [actorId] = getWidgetById(canvas.id)!.widgetIds!
  await archive(projectWith([canvas]))
  await revert('1')
  expect(getWidgetById(actorId!)).toBeUndefined()
  const savedFile = await fetch(getProject().kzbUrl)
  expect(await savedFile.text()).toContain(actorId)
})

test('lists of an earlier version show their data in the cloud', async () => {
  await open({ json: projectWith() })
  await save(false)
  const attributes = { dataSource: 8 }
  await archive(projectWith([widgetRecord({ id: 'NEW_LIST_VIEWER_WIDGET_1', attributes })]))
  await revert('1')
  const getTables = () => editorStore.getState().cloudSpace.cloudTableDataList.toArray()
  await expect.poll(getTables).toMatchObject([{ id: 8 }])
})

test('an archive never lands in another work that was being opened', async () => {
  await open({ json: projectWith([], { title: '一' }) })
  await save(false)
  const opening = open({ json: projectWith([], { title: '别的' }), projectId: '8' })
  await Promise.all([opening, revert('1')])
  expect(getProject()).toMatchObject({ id: '8', title: '别的' })
})

test('an empty archive changes nothing but the list of what is watched', async () => {
  await open({ json: projectWith([], { title: '一' }) })
  cacheDataWatchList()
  await archive(null)
  await revert('1')
  expect(getProject().title).toBe('一')
  expect(localStorage.getItem(dataWatchCacheKey())).toBeNull()
})
