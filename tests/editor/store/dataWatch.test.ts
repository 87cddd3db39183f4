/*
 * Drives the list of watched data through the shared store: it is built from a project, entries
 * are followed, and the followed ones are cached and restored. Each test starts from the same
 * small project, which is put into both the widget map and the store beforehand. `initDataWatch`
 * builds the list anew from these two and from stored texts, so it has to run before anything can
 * be followed or restored.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { writeStoredText } from '#base/storage.ts'
import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import { initDataWatch } from '#editor/store/dataWatch/initDataWatch.ts'
import {
  cacheDataWatchList,
  dataWatchCacheKey,
  readDataWatchCache,
  restoreWatchedEntries,
} from '#editor/store/dataWatch/watchedEntries.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import { generateDocumentName } from '#work/localDocuments.ts'
import type { WidgetRecord } from '#work/records.ts'

const variable = (id: string) => ({ id, name: id, defaultValue: '0', value: '0' })
const screen = { ...createScreenRecord('一'), id: 'S', arrayVariables: [variable('list')] }
const widgets = [
  {
    id: 'stored',
    type: 'NEW_LOCAL_STORAGE_WIDGET',
    title: '存',
    attributes: { fields: ['first'] },
  },
  { id: 'table', type: 'TABLE_DATA_WIDGET', title: '表', attributes: { db: { data: [] } } },
  { id: 'text', type: 'TEXT_WIDGET', title: '字', attributes: {} },
] as unknown as WidgetRecord[]

const getEntries = () => editorStore.getState().dataWatch.variableList.toArray()
/**
 * Returning an empty array from `flatMap` drops the entry, so this yields the ids of followed
 * entries in list order.
 */
const getWatched = () => getEntries().flatMap(({ id, isWatching }) => (isWatching ? id : []))
const follow = (id: string) =>
  dispatchEditorAction({
    type: 'UPDATE_DATA_WATCH_VARIABLE_PROPERTY',
    payload: { id, property: 'isWatching', value: true },
  })
const signIn = (id: number) =>
  dispatchEditorAction({ type: 'SET_USER_INFO', payload: { id, nickname: '' } })

// Store and widget map outlive a test. Without this reset, entries and follow marks of one test
// would show up in the next.
beforeEach(() => {
  editorWidgetMap.clear()
  for (const widget of widgets) editorWidgetMap.set(widget.id, widget)
  const project = {
    title: '',
    screens: [screen],
    globalVariableList: [variable('v')],
    globalArrayList: [],
    globalObjectList: [variable('dict')],
    globalWidgetIds: widgets.map(({ id }) => id),
  }
  const actions: EditorAction[] = [
    { type: 'REPLACE_PROJECT', payload: { project } },
    { type: 'REPLACE_PROJECT_ID', payload: { projectId: '7' } },
    { type: 'CLEAR_DATA_WATCH_VALUE', payload: true },
  ]
  for (const action of actions) dispatchEditorAction(action)
})

test("a project's data stand in the list once, with what the preview has stored of it", () => {
  initDataWatch()
  follow('v')
  // The text is stored under project id and widget id and holds JSON; its parsed value
  // `['changed']` takes the place of the widget's own `['first']`.
  writeStoredText(generateDocumentName('7', 'stored'), '["changed"]')
  initDataWatch()
  const place = ({ id, type, screenId, value }: ReturnType<typeof getEntries>[number]) => [
    id,
    type,
    screenId,
    value,
  ]
  // The text widget has no data to watch and is missing here. Building the list twice leaves five
  // entries, not ten, and the mark on `v` is gone.
  expect(getEntries().map(place)).toEqual([
    ['v', 'PRIMITIVE', 'GLOBAL', '0'],
    ['list', 'LIST', 'S', '0'],
    ['dict', 'DICT', 'GLOBAL', '0'],
    ['stored', 'NEW_LOCAL_STORAGE_WIDGET', 'GLOBAL', ['changed']],
    ['table', 'TABLE_DATA_WIDGET', 'GLOBAL', { data: [] }],
  ])
  expect(getWatched()).toEqual([])
})

test('each user finds again what he followed in a work', () => {
  vi.spyOn(console, 'error').mockReturnValueOnce(undefined)
  signIn(1)
  initDataWatch()
  for (const id of ['dict', 'list', 'table']) follow(id)
  cacheDataWatchList()
  // Building the list anew drops all marks, so whatever is followed later can only come from the
  // cache.
  initDataWatch()
  signIn(2)
  restoreWatchedEntries(readDataWatchCache())
  expect(getWatched()).toEqual([])
  signIn(1)
  restoreWatchedEntries(readDataWatchCache())
  // The order is that of the list, not the order dict, list, table in which they were followed.
  expect(getWatched()).toEqual(['list', 'dict', 'table'])
})

test('what follows an entry of a deleted screen is not followed again', () => {
  const entry = (id: string, type: string, screenId: string) => ({
    id,
    name: '',
    type,
    screenId,
    isWatching: true,
  })
  initDataWatch()
  // Restoring stops at `x`, whose screen does not exist: `dict` before it is followed, `v` after
  // it is not, although `v` is in the project.
  restoreWatchedEntries([
    entry('dict', 'DICT', 'GLOBAL'),
    entry('x', 'PRIMITIVE', 'gone'),
    entry('v', 'PRIMITIVE', 'GLOBAL'),
  ])
  expect(getWatched()).toEqual(['dict'])

  const logged = vi.spyOn(console, 'error').mockReturnValueOnce(undefined)
  // Broken JSON in the cache must not stop the editor: reading gives an empty list, and the parse
  // error is logged.
  writeStoredText(dataWatchCacheKey(), '{')
  expect(readDataWatchCache()).toEqual([])
  expect(logged).toHaveBeenLastCalledWith(expect.any(SyntaxError))
})
