// Each kind of change that tasks make to a work: a new task doesn't compile here until it is in the list.
import { mapValues } from '#base/records.ts'
import type {
  CloudSpaceTasks,
  ProjectTasks,
  ResourceTasks,
  VariableTasks,
} from '#editor/store/actions/taskActions.ts'
import type { TemplateSlotMap } from '#work/listViewerTemplates.ts'

import type * as sharingEditor from './sharingEditor.ts'

type Editor = typeof sharingEditor
type Tasks = ProjectTasks & VariableTasks & ResourceTasks & CloudSpaceTasks

/** Tasks that leave the work as it is, open another work, or first ask the cloud or the device for what they change. */
type OtherTask =
  | `ASYNC_${'CANCEL' | 'FETCH' | 'GET' | 'INITIAL'}_${string}`
  | `ASYNC_${'EXPORT' | 'PACKAGE' | 'PLAY' | 'SAVE'}_PROJECT${string}`
  | `ASYNC_${'LOCATE' | 'OPEN' | 'REGISTER' | 'REVERT' | 'SELECT' | 'UPLOAD'}_${string}`
  | `ASYNC_UPDATE_PROJECT_${'API' | 'PACKAGE'}_${string}`
  | `PUBLISH_${string}`
  | 'ASYNC_ADD_ICON_FROM_UPLOAD'
  | 'ASYNC_ADD_SOUND_UPLOAD'
  | 'ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID'
  | 'ASYNC_CREATE_PROJECT'
  | 'ASYNC_IMPORT_IMAGE_TO_RESOURCE_LIBRARY'
  | 'ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX'
  | 'ASYNC_UPDATE_CLOUD_DATABASE_FIELDS'
  | 'COLL_SET_DOC'
  | 'IMPORT_PROJECT_FROM_TO_DOC'
  // Code that sends these tells the others itself.
  | 'ASYNC_UPDATE_PROJECT_WIDGET_ATTRIBUTE'
  | 'SORT_SCREEN_BY_SCREEN_IDS'
type Change = Exclude<keyof Tasks, OtherTask>

const file = (id: string) => ({ id, name: id, extension: '.x', cdnUrl: `https://a.b/${id}` })
const columns = [{ id: 7, name: '年龄' }] as never
const fields = [{ id: 'F', key: 'gold', value: '3', type: 'string' }] as never

/** The order counts: some changes need what earlier ones have made. */
export function listChanges({ getProject, findWidgets, cloneWidget }: Editor) {
  const getScreen = () => getProject().screens.first()!
  const getId = (type: string) => findWidgets(type)[0]!.id
  const insert = (widgetType: string) => ({ widgetType, screenId: getScreen().id })
  const inScreen = () => ({ screenId: getScreen().id, id: 'IN_SCREEN', name: '屏幕的' })
  const inWork = { id: 'IN_WORK', name: '作品的' }
  const setWidget = (type: string, key: string, value: unknown) => () => ({
    widgetId: getId(type),
    key,
    value,
  })
  const setScreen = (key: string, value: unknown) => () => ({
    screenId: getScreen().id,
    key,
    value,
  })

  const changes: { [Type in Change]: (() => Tasks[Type])[] } = {
    ASYNC_CHANGE_PROJECT_TITLE: [() => ({ title: '猫' })],
    ASYNC_CREATE_PROJECT_SCREEN: [() => ({}), () => ({ index: 0 })],
    ASYNC_ADD_IMAGE_FROM_RESOURCE: [() => ({ imageFiles: [file('cat.x'), file('dog.x')] })],
    ASYNC_ADD_SOUND_FROM_RESOURCE: [() => ({ soundFiles: [file('rain.x')] })],
    ASYNC_ADD_ICON_FROM_RESOURCE: [() => ({ iconFiles: [file('star.x')] })],
    ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE: [
      setScreen('title', '开始'),
      setScreen('backgroundColor', '#123456'),
      setScreen('backgroundImage', 'cat.x'),
    ],
    ASYNC_INSERT_PROJECT_WIDGET: [
      () => insert('CANVAS_WIDGET'),
      () => insert('NEW_BUTTON_WIDGET'),
      () => insert('AUDIO_WIDGET'),
      () => insert('TIMER_WIDGET'),
      () => insert('TABLE_DATA_WIDGET'),
      () => insert('NEW_LIST_VIEWER_WIDGET'),
      () => insert('NEW_LOCAL_STORAGE_WIDGET'),
    ],
    ASYNC_INSERT_ACTOR_WIDGET: [() => ({ widgetId: getId('CANVAS_WIDGET') })],
    ASYNC_INSERT_BRUSH_WIDGET: [() => ({ widgetId: getId('CANVAS_WIDGET') })],
    ASYNC_UPDATE_PROJECT_WIDGET_IDS: [
      () => {
        const { id: widgetId, widgetIds = [] } = findWidgets('CANVAS_WIDGET')[0]!
        return { screenId: getScreen().id, widgetId, widgetIds: [...widgetIds].reverse() }
      },
    ],
    ASYNC_UPDATE_PROJECT_WIDGET_TITLE: [
      () => ({ widgetId: getId('CANVAS_WIDGET'), title: '舞台' }),
      () => ({ widgetId: getId('TABLE_DATA_WIDGET'), title: '表' }),
    ],
    ASYNC_CHANGE_DATA_VIEWER_TEMPLATE: [
      () => ({ widgetId: getId('NEW_LIST_VIEWER_WIDGET'), templateType: 'ONLY_TITLE' }),
    ],
    ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE: [
      setWidget('NEW_BUTTON_WIDGET', 'position', { x: 7 }),
      setWidget('NEW_BUTTON_WIDGET', 'size', { width: 70 }),
      setWidget('NEW_BUTTON_WIDGET', 'visible', false),
      setWidget('NEW_BUTTON_WIDGET', 'text', '开始'),
      setWidget('NEW_LIST_VIEWER_WIDGET', 'dataSource', 'TABLE'),
      () => {
        const { id: widgetId, attributes } = findWidgets('NEW_LIST_VIEWER_WIDGET')[0]!
        const slots = attributes.templateSlotMap as TemplateSlotMap
        const value = mapValues(slots, (slot) => ({ ...slot, dataBindings: 'COLUMN' }))
        return { widgetId, key: 'templateSlotMap', value }
      },
    ],
    ASYNC_RESET_DATA_VIEWER_BINDINGS: [() => ({ gridId: 'TABLE', deleteColumnIdList: ['COLUMN'] })],
    ASYNC_UPDATE_DOCUMENT_DATA: [() => ({ id: getId('NEW_LOCAL_STORAGE_WIDGET'), fields })],
    ASYNC_UPDATE_CLOUD_DB_DATA: [() => ({ id: 'DATABASE', columns })],
    ASYNC_COPY_WIDGET_TO_SCREEN: [
      () => ({ screenId: getScreen().id, widgetCloneList: [cloneWidget(getId('CANVAS_WIDGET'))] }),
    ],

    ASYNC_ADD_PRIMITIVE_VARIABLE: [
      () => ({ variableType: 'GLOBAL', ...inWork, defaultValue: 0 }),
      () => ({ variableType: 'SCREEN', ...inScreen(), defaultValue: 0 }),
    ],
    ASYNC_ADD_ARRAY_VARIABLE: [
      () => ({ arrayType: 'GLOBAL', ...inWork, defaultValue: [] }),
      () => ({ arrayType: 'SCREEN', ...inScreen(), defaultValue: [] }),
    ],
    ASYNC_ADD_OBJECT_VARIABLE: [
      () => ({ scopeType: 'GLOBAL', ...inWork, defaultValue: {} }),
      () => ({ scopeType: 'SCREEN', ...inScreen(), defaultValue: {} }),
    ],
    ASYNC_UPDATE_PRIMITIVE_VARIABLE_PROPERTY: [
      () => ({ variableType: 'GLOBAL', ...inWork, key: 'name', value: '分数' }),
      () => ({ variableType: 'SCREEN', ...inScreen(), key: 'defaultValue', value: 5 }),
    ],
    ASYNC_UPDATE_ARRAY_VARIABLE_PROPERTY: [
      () => ({ arrayType: 'GLOBAL', ...inWork, key: 'name', value: '水果' }),
      () => ({ arrayType: 'SCREEN', ...inScreen(), key: 'defaultValue', value: ['梨'] }),
    ],
    ASYNC_UPDATE_OBJECT_VARIABLE_PROPERTY: [
      () => ({ scopeType: 'GLOBAL', ...inWork, key: 'name', value: '年龄' }),
      () => ({ scopeType: 'SCREEN', ...inScreen(), key: 'defaultValue', value: { 小明: 8 } }),
    ],
    ASYNC_ADD_BROADCAST: [() => ({ name: '开始', screenId: getScreen().id })],

    ASYNC_IMPORT_IMAGE_TO_IMAGE_WIDGET: [
      () => ({ widgetId: getId('CANVAS_WIDGET'), imageFile: file('cat.x') }),
    ],
    ASYNC_IMPORT_SOUND_TO_AUDIO_WIDGET: [
      () => ({ widgetId: getId('AUDIO_WIDGET'), soundFile: file('rain.x') }),
    ],
    ASYNC_CHANGE_IMAGE_FILE_ID: [() => ({ oldId: 'cat.x', newId: 'tiger.x' })],
    ASYNC_CHANGE_SOUND_FILE_ID: [() => ({ oldId: 'rain.x', newId: 'storm.x' })],
    ASYNC_RENAME_SOUND: [() => ({ id: 'storm.x', oldName: 'storm.x', newName: 'wind.x' })],
    ASYNC_RENAME_ICON: [() => ({ id: 'star.x', oldName: 'star.x', newName: 'sun.x' })],
    ASYNC_COPY_PROJECT_SCREEN: [() => ({ screenId: getScreen().id })],

    ASYNC_UPDATE_CLOUD_DICT_LIST: [() => ({ list: [{ id: 1, name: '金币' }], isEmitOT: true })],
    ASYNC_UPDATE_CLOUD_TABLE_LIST: [
      () => ({ list: [{ id: 1, name: '排名', columns: [] }], isEmitOT: true }),
    ],
    ASYNC_UPDATE_CLOUD_DICT_KEYS_DETAIL: [() => ({ id: 1, data: [{ id: 7, key: '金' }] as never })],
    ASYNC_UPDATE_CLOUD_TABLE_COLUMNS_DETAIL: [() => ({ id: 1, columns })],

    ASYNC_DELETE_PRIMITIVE_VARIABLE: [
      () => ({ variableType: 'GLOBAL', ...inWork }),
      () => ({ variableType: 'SCREEN', ...inScreen() }),
    ],
    ASYNC_DELETE_ARRAY_VARIABLE: [
      () => ({ arrayType: 'GLOBAL', ...inWork }),
      () => ({ arrayType: 'SCREEN', ...inScreen() }),
    ],
    ASYNC_DELETE_OBJECT_VARIABLE: [
      () => ({ scopeType: 'GLOBAL', ...inWork }),
      () => ({ scopeType: 'SCREEN', ...inScreen() }),
    ],
    ASYNC_DELETE_IMAGE_FILE: [() => ({ imageFileId: 'tiger.x' })],
    ASYNC_REMOVE_SOUND: [() => ({ id: 'storm.x' })],
    ASYNC_REMOVE_ICON: [() => ({ id: 'star.x' })],
    ASYNC_DELETE_PROJECT_WIDGET: [
      () => ({ widgetId: getId('ACTOR_WIDGET'), screenId: getScreen().id }),
      () => ({ widgetId: getId('CANVAS_WIDGET'), screenId: getScreen().id }),
      () => ({ widgetId: getId('TIMER_WIDGET'), screenId: getScreen().id }),
      () => ({ widgetId: getId('TABLE_DATA_WIDGET') }),
    ],
    ASYNC_REMOVE_PROJECT_SCREEN: [() => ({ screenId: getScreen().id })],
  }
  return Object.entries(changes).flatMap(([type, payloads]) =>
    payloads.map((makePayload: () => object) => [type as Change, makePayload] as const),
  )
}
