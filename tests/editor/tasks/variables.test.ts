/*
 * Runs the editor store's actions for variables and for a local storage widget against a blank
 * project. The variable tests compare what reaches the project, the data watch and co-editors, and
 * the storage test compares a widget's fields with the text stored for it. The store is shared, so
 * each test opens a project of its own first, and listens as a co-editor only after the setup
 * whose messages it doesn't want.
 */
import { expect, test, vi } from 'vitest'

import { readStoredText, writeStoredText } from '#base/storage.ts'
import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { setWidgetById } from '#work/editorWidgetMap.ts'
import { createDocumentItem, generateDocumentName } from '#work/localDocuments.ts'
import type { WidgetRecord } from '#work/records.ts'

import { act, getProject, listenAsCoEditor, openBlankProject } from './openBlankProject.ts'

/**
 * The kinds differ in the key that holds the scope and in the list on the screen, so each row
 * names both, with a default of the right shape to begin with and another to change to.
 */
const kinds = [
  { kind: 'PRIMITIVE', scopeKey: 'variableType', list: 'primitiveVariables', first: 0, next: '1' },
  { kind: 'ARRAY', scopeKey: 'arrayType', list: 'arrayVariables', first: [], next: [1] },
  { kind: 'OBJECT', scopeKey: 'scopeType', list: 'objectVariables', first: {}, next: { a: 1 } },
] as const

test.each(kinds)('$kind: blocks, the data watch and co-editors follow each change', (given) => {
  const { kind, scopeKey, list, first, next } = given
  const screenId = openBlankProject('A')[0]!.id
  const place = { [scopeKey]: 'SCREEN', screenId, id: 'v' }
  const change = (type: string, fields: object) =>
    dispatchEditorAction({ type, payload: { ...place, ...fields } } as EditorAction)
  // A function, since the state has to be read afresh after each step.
  const read = () => [
    getProject().screens.first()![list],
    editorStore.getState().dataWatch.variableList.toArray(),
  ]
  const told = listenAsCoEditor()
  const setBlockValue = vi.fn<(id: string) => void>()

  change(`ASYNC_ADD_${kind}_VARIABLE`, { name: '甲', defaultValue: first, setBlockValue })
  expect(setBlockValue.mock.calls).toEqual([['v']])
  change(`ASYNC_UPDATE_${kind}_VARIABLE_PROPERTY`, { key: 'name', value: 5 })
  act('START_PLAYING_PROJECT', undefined)
  change(`ASYNC_UPDATE_${kind}_VARIABLE_PROPERTY`, { key: 'defaultValue', value: next })
  act('STOP_PLAYING_PROJECT', undefined)
  // The number 5 is kept as the text '5', though co-editors get it as 5. The new default also
  // becomes the project's value, while the data watch still has the first default as its value
  // after play has stopped.
  expect(read()).toEqual([
    [{ id: 'v', name: '5', defaultValue: next, value: next }],
    [expect.objectContaining({ name: '5', screenId, defaultValue: next, value: first })],
  ])
  // With isEmitOT false co-editors hear nothing of the deletion, so the messages checked below end
  // with the default.
  change(`ASYNC_DELETE_${kind}_VARIABLE`, { isEmitOT: false })
  expect(read()).toEqual([[], []])

  const about = ['SCREEN', screenId, 'v']
  // Primitives and arrays send the new value just before the new default, objects send the default
  // alone.
  const value = kind === 'OBJECT' ? [] : [[...about, 'value', next]]
  expect(told.map(([, ...values]) => values)).toEqual([
    [...about, '甲', first, 0],
    [...about, 'name', 5],
    ...value,
    [...about, 'defaultValue', next],
  ])
})

test('a default that no list can have changes nothing', () => {
  const screenId = openBlankProject('A')[0]!.id
  const place = { arrayType: 'SCREEN', screenId, id: 'v' } as const
  act('ASYNC_ADD_ARRAY_VARIABLE', { ...place, name: '甲', defaultValue: [1] })
  const told = listenAsCoEditor()
  act('ASYNC_UPDATE_ARRAY_VARIABLE_PROPERTY', { ...place, key: 'defaultValue', value: '1' })
  expect(getProject().screens.first()!.arrayVariables[0]?.defaultValue).toEqual([1])
  expect(told).toEqual([])
})

test('after a new key the preview begins with all keys', () => {
  openBlankProject('A')
  const id = 'NEW_LOCAL_STORAGE_WIDGET_1'
  const fields = [createDocumentItem('名字', '小明')]
  const widget = { id, type: 'NEW_LOCAL_STORAGE_WIDGET', attributes: { fields } }
  setWidgetById(id, widget as unknown as WidgetRecord)
  const stored = generateDocumentName(getProject().id, id)
  writeStoredText(stored, JSON.stringify(fields))

  act('SET_PROJECT_MODIFIED', false)
  // The item is a copy with equal contents, so only a comparison of contents can find that nothing
  // changed.
  act('ASYNC_UPDATE_DOCUMENT_DATA', { id, fields: [{ ...fields[0]! }] })
  expect(editorStore.getState().common.isProjectModified).toBe(false)
  expect(readStoredText(stored)).toBeTruthy()
  const more = [...fields, createDocumentItem('年龄', 8)]
  act('ASYNC_UPDATE_DOCUMENT_DATA', { id, fields: more })
  expect(widget.attributes.fields).toEqual(more)
  expect(readStoredText(stored)).toBeFalsy()
})
