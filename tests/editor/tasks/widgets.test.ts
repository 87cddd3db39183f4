/*
 * Checks what the store's widget actions do to widget records, to the screens that list them and
 * to the messages for co-editors, without a page. Widgets come in by two ways: insert goes through
 * the editor's own action with its checks and naming, while addWidget puts a finished record
 * straight into the shared widget map. Tests then compare the records, the project and, where
 * listenAsCoEditor was called, what was told since that call.
 */
import { expect, test, vi } from 'vitest'

import { editorStore } from '#editor/store/editorStore.ts'
import { createComponentRecord } from '#work/componentRecords.ts'
import { registerComponents, WidgetCategory } from '#work/componentRegistry.ts'
import { editorWidgetMap, getWidgetById, setWidgetById } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import type { WidgetTypeDescriptor } from '#work/widgetTypeDescriptor.ts'
import { registerWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

import {
  act,
  getProject,
  listenAsCoEditor,
  offerWidgetType,
  openBlankProject,
} from './openBlankProject.ts'

const position = { x: 100, y: 200 }
const listScreens = () => getProject().screens.toArray()
/**
 * A Map keeps the order of insertion, so the last value is the newest widget.
 */
const lastWidget = () => [...editorWidgetMap.values()].at(-1)!
const readToast = () => editorStore.getState().common.commonToastInfo.message

/**
 * When the editor refuses the widget, this returns the one that was last before, or undefined if
 * there was none. A test of refusals therefore has to compare the size of the map instead.
 */
function insert(widgetType: string, screenId = listScreens()[0]!.id): WidgetRecord {
  act('ASYNC_INSERT_PROJECT_WIDGET', { widgetType, screenId, position })
  return lastWidget()
}
/** As a work that was opened may hold it. */
function addWidget(id: string, attributes: WidgetRecord['attributes'] = {}): WidgetRecord {
  // Cuts the number off the end: 'TEXT_WIDGET_2' gives the type 'TEXT_WIDGET'.
  const type = id.replace(/_\d+$/, '')
  const size = { width: 10, height: 10 }
  const widget: WidgetRecord = { id, type, title: id, position, size, visible: true, attributes }
  // The record goes into the map before the screen lists its id, so that the id never points to
  // nothing.
  setWidgetById(id, widget)
  act('ADD_PROJECT_WIDGET', { screenId: listScreens()[0]!.id, widgetId: id })
  return widget
}
const change = (widgetId: string, key: string, value: unknown) =>
  act('ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', { widgetId, key, value })

test('a button goes by its text, with a name of its own among those that one sees together', () => {
  const [, other] = openBlankProject('A', 'B')
  const buttons = [insert('NEW_BUTTON_WIDGET'), insert('NEW_BUTTON_WIDGET')]
  // A title given by the user wins over contentTitle, which follows the text. An empty title
  // counts as none.
  const names = () => buttons.map(({ title, contentTitle }) => title || contentTitle)
  expect(names()).toEqual(['按钮', '按钮1'])
  // Names need to differ only within a screen, so the first button on B is '按钮' again.
  expect(insert('NEW_BUTTON_WIDGET', other!.id).contentTitle).toBe('按钮')

  const [first, second] = buttons.map(({ id }) => id)
  // The angle brackets are dropped from the name, so both buttons want '开始' and the second becomes
  // '开始1'.
  change(first!, 'text', '<开始>')
  change(second!, 'text', '开始')
  expect(names()).toEqual(['开始', '开始1'])
  // A number becomes text, and an empty text brings back the default name. That is '按钮' without a
  // digit, since the first button no longer uses it.
  change(first!, 'text', 7)
  change(second!, 'text', '')
  expect(names()).toEqual(['7', '按钮'])
  act('ASYNC_UPDATE_PROJECT_WIDGET_TITLE', { widgetId: first!, title: '主按钮' })
  change(first!, 'text', '开始')
  expect(names()).toEqual(['主按钮', '按钮'])
})

test('a widget that is seen stands on its screen, though its author says nothing of that', () => {
  const [screen] = openBlankProject('A')
  const types = { type: 'EXTENSION_MAP', isInvisibleWidget: false, properties: [] }
  // The type has to be known before the insertion. It says only that the widget is visible and
  // leaves out whether it is global.
  registerComponents(WidgetCategory.EXTENSION, [
    createComponentRecord(types as unknown as WidgetTypeDescriptor),
  ])
  const { id } = insert('EXTENSION_MAP')
  const dialog = insert('DIALOG_WIDGET')
  expect(listScreens()[0]).toMatchObject({ id: screen!.id, widgetIds: [id] })
  // The dialog is global: it is listed by the project and not by the screen.
  expect(getProject().globalWidgetIds).toEqual([dialog.id])
  expect(editorStore.getState().common.stageToast).toMatchObject({
    toast: '已添加「对话框」控件',
  })
})

test("a new widget's record lists its parts in the order that its readers know", () => {
  openBlankProject('A')
  // Arrays are compared in order, so this fails if a key moves, even when the record has the same
  // contents.
  const place = ['id', 'title', 'contentTitle', 'type', 'position', 'visible']
  expect(Object.keys(insert('NEW_BUTTON_WIDGET'))).toEqual([
    ...['animationRecord', 'size', 'opacity', ...place],
    ...['attributes', 'isGlobalWidget'],
  ])
})

test('a new input field is not in error', () => {
  openBlankProject('A')
  expect(insert('INPUT_WIDGET').attributes.errorMessage).toBeUndefined()
})

test('half of a position moves the widget, and co-editors get the whole', () => {
  const [screen] = openBlankProject('A')
  const { id } = insert('NEW_BUTTON_WIDGET')
  const told = listenAsCoEditor()
  change(id, 'position', { x: 5 })
  expect(getWidgetById(id)?.position).toEqual({ x: 5, y: 200 })
  // The action gave only x. The y of 200 comes from the position at insertion, and co-editors can
  // replace the attribute without merging.
  const place = [screen!.id, id, 'position', { x: 5, y: 200 }, true]
  expect(told).toEqual([['replaceWidgetAttributeOp', ...place]])
})

test('copies stand beside what they were copied from, and at the same place of another screen', () => {
  const [, other] = openBlankProject('A', 'B')
  const paste = (id: string, parentId?: string, screenId?: string) => {
    // The clone keeps the position of its source, so any difference in the result comes from the
    // action.
    const copy = { ...getWidgetById('TEXT_WIDGET_1')!, id, ...(parentId && { parentId }) }
    setWidgetById(id, copy)
    act('ASYNC_COPY_WIDGET_TO_SCREEN', { widgetCloneList: [copy], ...(screenId && { screenId }) })
    return copy.position
  }
  addWidget('TEXT_WIDGET_1')
  // On the same screen the copy moves by 10 both ways, from 100, 200 to 110, 210. With a parent it
  // moves 20 to the right and 20 up, to 120, 180. On another screen it stays at 100, 200.
  expect(paste('TEXT_WIDGET_2')).toEqual({ x: 110, y: 210 })
  expect(paste('TEXT_WIDGET_3', 'CANVAS_WIDGET_1')).toEqual({ x: 120, y: 180 })
  expect(paste('TEXT_WIDGET_4', undefined, other!.id)).toEqual(position)
  // Pasting to another screen also switches to it and selects the copy.
  expect(getProject()).toMatchObject({ currentScreenIndex: 1, selectedWidgetId: 'TEXT_WIDGET_4' })
})

test.each([true, false])(
  'co-editors hear of list viewers that lose a table, deleted here: %s',
  (isEmitOT) => {
    openBlankProject('A')
    // The slot is bound to a column of the table, so deleting the table has to clear both the data
    // source and this binding, but not the slot's widget.
    const slot = { label: '', widgetId: 'TEXT_WIDGET_3', dataBindings: 'COLUMN_1' }
    const attributes = { dataSource: 'TABLE_DATA_WIDGET_2', templateSlotMap: { titleSlot: slot } }
    const viewer = addWidget('NEW_LIST_VIEWER_WIDGET_1', attributes)
    addWidget('TABLE_DATA_WIDGET_2')
    const told = listenAsCoEditor()
    const screenId = listScreens()[0]!.id
    act('ASYNC_DELETE_PROJECT_WIDGET', { widgetId: 'TABLE_DATA_WIDGET_2', screenId, isEmitOT })
    const unbound = { titleSlot: { ...slot, dataBindings: '' } }
    expect(viewer.attributes).toEqual({ dataSource: '', templateSlotMap: unbound })
    // The message of a deletion has no fourth entry, so its operation stands in for the key. A
    // deletion made elsewhere isn't told again, but the changes to the viewer that follow from it
    // are.
    expect(told.map(([operation, , , key]) => key ?? operation)).toEqual([
      ...(isEmitOT ? ['deleteWidgetOp'] : []),
      'dataSource',
      'templateSlotMap',
    ])
  },
)

test('a list viewer keeps its slots until the editor can make those of another template', () => {
  openBlankProject('A')
  // Keeps the expected error out of the output and records it for the check below.
  const logged = vi.spyOn(console, 'error').mockReturnValue(undefined)
  const attributes = { templateSlotMap: { titleSlot: { widgetId: 'TEXT_WIDGET_2' } } }
  const viewer = addWidget('LIST_VIEWER_WIDGET_1', attributes)
  viewer.widgetIds = [addWidget('TEXT_WIDGET_2').id]
  const onSuccess = vi.fn<() => void>()
  const request = { widgetId: viewer.id, templateType: 'TITLE_AND_SUBTITLE', onSuccess }
  act('ASYNC_CHANGE_DATA_VIEWER_TEMPLATE', request)
  // TEXT_WIDGET can't be created yet, so the old slot has to survive, and onSuccess isn't called.
  expect([viewer.widgetIds, viewer.attributes]).toEqual([['TEXT_WIDGET_2'], attributes])
  expect(logged.mock.calls).toEqual([['can not create widget']])
  expect(onSuccess).not.toHaveBeenCalled()

  // From here on the editor can make text widgets, and the same request succeeds.
  offerWidgetType('TEXT_WIDGET')
  act('ASYNC_CHANGE_DATA_VIEWER_TEMPLATE', request)
  const slots = viewer.widgetIds.map((id) => getWidgetById(id)!)
  // The new ids are listed with the subtitle first, which is why the title is at index 1 below.
  expect(slots.map(({ title }) => title)).toEqual(['副标题', '标题'])
  expect(slots[1]).toMatchObject({
    parentId: viewer.id,
    attributes: { content: '标题', textAlign: 'left', fontSize: 16 },
  })
  expect(viewer.attributes.templateSlotMap).toMatchObject({
    titleSlot: { widgetId: slots[1]!.id, dataBindings: '' },
  })
  // The screen lists the new parts after the viewer, and the old slot's widget is gone from it.
  expect(listScreens()[0]!.widgetIds).toEqual([viewer.id, ...viewer.widgetIds])
  expect(onSuccess).toHaveBeenCalledTimes(1)
})

test("a new title leaves an extension widget's own property called name", () => {
  openBlankProject('A')
  const types = { type: 'EXTENSION_CITY', properties: [{ key: 'name' }] }
  // Declares name as a property of the extension itself. The timer has no such declaration, so its
  // name attribute follows the title.
  registerWidgetTypeEntry({ ...types, types: types as unknown as WidgetTypeDescriptor, code: '' })
  const widgets = [addWidget('EXTENSION_CITY_1', { name: '北京' }), addWidget('TIMER_WIDGET_1')]
  for (const { id } of widgets) {
    act('ASYNC_UPDATE_PROJECT_WIDGET_TITLE', { widgetId: id, title: '新' })
  }
  expect(widgets.map(({ title, attributes }) => [title, attributes.name])).toEqual([
    ['新', '北京'],
    ['新', '新'],
  ])
})

test('cloud storages are for signed-in authors, and ten at most', () => {
  openBlankProject('A')
  offerWidgetType('CLOUD_STORAGE_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })
  const tryToInsert = () => {
    // A refused insertion leaves the map as large as it was, which tells it apart from one that
    // worked.
    const { size } = editorWidgetMap
    insert('CLOUD_STORAGE_WIDGET')
    return editorWidgetMap.size > size
  }
  // The checks come in order: signed out opens the sign-in dialog, signed in but not the author
  // gives a toast, and only an author gets as far as the limit.
  expect(tryToInsert()).toBe(false)
  expect(editorStore.getState().common.signInDialogInfo.visible).toBe(true)
  act('SET_IS_AUTHOR', { isAuthor: false })
  expect([tryToInsert(), readToast()]).toEqual([false, '非作品作者无法添加云数据库'])
  act('SET_IS_AUTHOR', { isAuthor: true })
  // addWidget goes past the limit's check, so ten storages, numbered 0 to 9, are there before the
  // eleventh is tried.
  for (let count = 0; count < 10; count++) addWidget(`CLOUD_STORAGE_WIDGET_${count}`)
  expect([tryToInsert(), readToast()]).toEqual([false, '云微数据库数量超过上限'])
})
