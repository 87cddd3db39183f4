/*
 * Exercises the helpers that copy widgets, rename and delete pictures, compare cloud data and make
 * titles. They work on module-wide state: the map of open widgets, the list of image files and the
 * editor store. The first two are emptied before each test and filled by the test itself; the
 * store is not reset. Several helpers change widgets in place, so some tests keep a snapshot or
 * look at their original objects again.
 */
import { beforeEach, expect, test } from 'vitest'

import { editorStore } from '#editor/store/editorStore.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { cloneScreenWidget } from '#editor/store/widgets/cloneScreenWidget.ts'
import {
  detachCloudReferences,
  findMissingCloudTableIds,
  findUnusedCloudTableIds,
} from '#editor/store/widgets/cloudReferences.ts'
import {
  addImageFromFile,
  deleteImageFile,
  fitIntoScreenSize,
  getImageFileList,
  loadImageFileList,
  renameImageFile,
  renameImageGroup,
  renameImageReferences,
} from '#editor/store/widgets/imageFiles.ts'
import { makeWidgetTitle } from '#editor/store/widgets/widgetTitles.ts'
import { getWidgetById, loadEditorWidgetMap } from '#work/editorWidgetMap.ts'
import type { WidgetRecord } from '#work/records.ts'
import { registerWidgetTypeEntry } from '#work/widgetTypeRegistry.ts'

const widget = (id: string, fields: Partial<WidgetRecord> = {}) => {
  // The type is the id without its trailing number: `CANVAS_WIDGET_1` gives `CANVAS_WIDGET`. Given
  // fields come last and can override any default.
  const type = id.replace(/_\d+$/, '')
  return { id, type, title: '', attributes: {}, ...fields } as WidgetRecord
}
const openWidgets = (...widgets: WidgetRecord[]) =>
  loadEditorWidgetMap(Object.fromEntries(widgets.map((one) => [one.id, one])))

beforeEach(() => {
  openWidgets()
  loadImageFileList([])
})

test('a copied canvas and list viewer have children of their own, at the same places of the screen', () => {
  // The viewer refers to its child twice, in `widgetIds` and in this slot. Both links and the
  // child's `parentId` have to point to the copies afterwards.
  const slot = { label: '', dataBindings: '', widgetId: 'TEXT_WIDGET_4' }
  openWidgets(
    widget('CANVAS_WIDGET_1', { widgetIds: ['ACTOR_WIDGET_2'] }),
    widget('ACTOR_WIDGET_2', { parentId: 'CANVAS_WIDGET_1' }),
    widget('LIST_VIEWER_WIDGET_3', {
      widgetIds: ['TEXT_WIDGET_4'],
      attributes: { templateSlotMap: { titleSlot: slot } },
    }),
    widget('TEXT_WIDGET_4', { parentId: 'LIST_VIEWER_WIDGET_3' }),
  )
  // The text comes before its parent and the actor after its own, so cloning is tried with either
  // of them reached first.
  const ids = ['TEXT_WIDGET_4', 'CANVAS_WIDGET_1', 'ACTOR_WIDGET_2', 'LIST_VIEWER_WIDGET_3']
  const copies = [...ids]
  // Each call swaps original ids for new ones inside `copies`. The loop runs over `ids`, so a
  // child already copied along with its parent is visited again and must not be copied twice.
  for (const id of ids) cloneScreenWidget(id, copies)

  expect(copies.filter((id) => ids.includes(id))).toEqual([])
  // Places are kept, so the position in `copies` tells which copy is which.
  const [text, canvas, actor, viewer] = copies.map((id) => getWidgetById(id))
  expect([canvas?.widgetIds, actor?.parentId]).toEqual([[actor?.id], canvas?.id])
  expect([viewer?.widgetIds, text?.parentId]).toEqual([[text?.id], viewer?.id])
  expect(viewer?.attributes.templateSlotMap).toMatchObject({ titleSlot: { widgetId: text?.id } })
  // The slot of the original still names its own child, so nested attributes are not shared with
  // the copy.
  expect(slot.widgetId).toBe('TEXT_WIDGET_4')
})

test('whatever shows a picture or a member of a group follows its new name', () => {
  const image = (id: string, groupIndex?: number) => ({
    id,
    extension: '.png',
    cdnUrl: '',
    ...(groupIndex !== undefined && { groupId: 'sky', groupImageIndex: groupIndex }),
  })
  // `sky` is both the id of a lone picture and the id of a group. `sky-3` looks like a member but
  // has no `groupId`, so it must keep its name.
  loadImageFileList([image('sky'), image('sky-1.png', 0), image('sky-2.png', 1), image('sky-3')])
  const styles = ['sky-2.png', 'sky-3', 'sky'].map((source) => ({ source }))
  openWidgets(
    widget('IMAGE_WIDGET_1', { attributes: { fileId: 'sky-1.png' } }),
    widget('ACTOR_WIDGET_2', { attributes: { actionList: [{ styleList: styles }, {}] } }),
    widget('INPUT_WIDGET_3', { attributes: { backgroundImage: 'sky' } }),
    widget('EXTENSION_FRAME_4', { attributes: { photo: 'sky', words: 'sky' } }),
  )
  // Only the property declared as an image may follow the rename; `words` holds the same text
  // `sky` and has to stay.
  const properties = [
    { key: 'photo', label: '', valueType: 'image' as const },
    { key: 'words', label: '', valueType: 'string' as const },
  ]
  const type = 'EXTENSION_FRAME'
  const types = { type, icon: '', title: '', properties, methods: [], events: [] }
  // The attributes of an extension can be told apart only by its registered property types, so
  // this has to come before the renaming.
  registerWidgetTypeEntry({ type, types, code: '' })
  renameImageFile('sky', 'sea')
  renameImageReferences('sky', 'sea')
  renameImageGroup('sky', 'sea')

  expect(getImageFileList().map(({ id }) => id)).toEqual(['sea', 'sea-1.png', 'sea-2.png', 'sky-3'])
  expect(getWidgetById('IMAGE_WIDGET_1')?.attributes).toEqual({ fileId: 'sea-1.png' })
  // These are the very objects given to the actor, so the new names are written into its
  // attributes in place.
  expect(styles.map(({ source }) => source)).toEqual(['sea-2.png', 'sky-3', 'sea'])
  expect(getWidgetById('INPUT_WIDGET_3')?.attributes).toEqual({ backgroundImage: 'sea' })
  expect(getWidgetById('EXTENSION_FRAME_4')?.attributes).toEqual({ photo: 'sea', words: 'sky' })

  // An unknown id removes nothing. The next call takes the list from four to three and empties the
  // reference of the widget that showed the picture.
  deleteImageFile('gone')
  deleteImageFile('sea-1.png')
  expect(getImageFileList()).toHaveLength(3)
  expect(getWidgetById('IMAGE_WIDGET_1')?.attributes).toEqual({ fileId: '' })
})

test('pictures from files of one name all get names of their own', () => {
  const names = ['Cat.png', 'Cat.PNG', 'Cat.jpg', 'cat.3.png', 'cat.3.png', 'README']
  const ids = names.map((name) => addImageFromFile(new File([], name)).id)
  // The extension is put in lower case, so `Cat.PNG` collides with `Cat.png` and becomes
  // `Cat1.png`, while `Cat.jpg` is free. A name that already ends in a number counts on from it:
  // the second `cat.3.png` becomes `cat.4.png`.
  expect(ids).toEqual(['Cat.png', 'Cat1.png', 'Cat.jpg', 'cat.3.png', 'cat.4.png', 'README'])
})

test('data in the cloud is compared with what the service has registered, and can be left', () => {
  editorStore.dispatch({ type: 'UPDATE_INITIAL_REF_TABLE_IDS', payload: [7, 8] })
  const viewer = widget('NEW_LIST_VIEWER_WIDGET_2', { attributes: { dataSource: 9 } })
  const own = widget('NEW_LIST_VIEWER_WIDGET_3', { attributes: { dataSource: 'TABLE_1' } })
  openWidgets(
    widget('CLOUD_SPACE_TABLE_WIDGET_1', { attributes: { cloudTableId: 8 } }),
    widget('CLOUD_SPACE_TABLE_WIDGET_4', { attributes: { cloudTableId: 0 } }),
    viewer,
    own,
  )
  // The widgets use 8 and 9, and 7 and 8 are registered: 9 is missing and 7 unused. The 0 stands
  // for no table, and the text `TABLE_1` is no cloud id.
  expect([findMissingCloudTableIds(), findUnusedCloudTableIds()]).toEqual([[9], [7]])

  // The snapshot is needed because detaching changes `viewer` itself and returns how it was
  // before. `own` has no cloud data, so it is neither changed nor returned.
  const before = structuredClone(viewer)
  expect(detachCloudReferences({ viewer, own })).toEqual([before])
  expect([viewer.attributes, own.attributes]).toEqual([
    { dataSource: '' },
    { dataSource: 'TABLE_1' },
  ])
})

test("a widget's title is cut, and differs from those of its type on the screen", () => {
  const title = '好'.repeat(20)
  const screen = { id: 'S', widgetIds: ['A_1', 'A_2', 'B_1'], invisibleWidgetIds: [] }
  openWidgets(
    widget('A_1', { title: 'x' }),
    widget('A_2', { title }),
    widget('B_1', { title: 'y' }),
  )
  // Titles are compared with those of widgets on a screen, so the screen has to be in the store
  // and not just the widgets in the map.
  editorStore.dispatch({
    type: 'ADD_PROJECT_SCREEN',
    payload: { screen: screen as unknown as ProjectScreen },
  })
  const titles = [title + '好', ' <x>', 'y'].map((text) => makeWidgetTitle('A_1', 'A', text))
  // The 21 characters are cut to 20, which is the title of `A_2`, so a 1 is appended. `x` loses
  // its space and brackets and is free because only `A_1` itself bears it; `y` belongs to a widget
  // of another type.
  expect(titles).toEqual([title + '1', 'x', 'y'])
})

test.each([
  [720, 640, 360, 320],
  [100, 1280, 50, 640],
  [360, 640, 360, 640],
])('a picture of %d by %d fits into the screen as %d by %d', (width, height, toWidth, toHeight) => {
  expect(fitIntoScreenSize({ width, height })).toEqual({ width: toWidth, height: toHeight })
})
