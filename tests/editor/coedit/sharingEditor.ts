// A whole editor without a page, for one of several people who edit a work. Each needs modules of its own.
import type { Connection } from '#editor/coedit/coeditSocket.ts'
import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { oTHelper } from '#editor/coedit/oTHelper.ts'
import { coEditSession } from '#editor/coedit/session.ts'
import { serializeCoEditDocument } from '#editor/project/savedProject.ts'
import { editorTasks } from '#editor/store/editorStore.ts'
import { cloneScreenWidget } from '#editor/store/widgets/cloneScreenWidget.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'
import { isListViewer } from '#work/listViewerTemplates.ts'
import { ListViewerTemplate } from '#work/widgetTypes.ts'

import type { Dice } from '../../blocks/dice.ts'
import { act, getProject, offerWidgetType, openBlankProject } from '../tasks/openBlankProject.ts'

const TYPES = [
  'NEW_BUTTON_WIDGET',
  'CANVAS_WIDGET',
  'NEW_LIST_VIEWER_WIDGET',
  'TIMER_WIDGET',
  'TABLE_DATA_WIDGET',
]
const templates = Object.values(ListViewerTemplate)
for (const type of ['ACTOR_WIDGET', 'BRUSH_WIDGET', 'TEXT_WIDGET', 'AUDIO_WIDGET']) {
  offerWidgetType(type)
}
offerWidgetType('NEW_LIST_VIEWER_WIDGET', {
  attributes: { templateType: templates[3], dataSource: '' },
})
offerWidgetType('TIMER_WIDGET', { isInvisibleWidget: true })
offerWidgetType('TABLE_DATA_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })

// These ask the cloud.
for (const type of [
  'ASYNC_CHECK_WIDGET_DATA_SOURCES_VALID',
  'ASYNC_INITIAL_CLOUD_DB_DATA',
  'ASYNC_INITIAL_CLOUD_DB_WIDGET',
]) {
  editorTasks.set(type, () => {})
}

export { coEditSession, openBlankProject }

// In the place of the blocks: each new screen has none.
oTHelper.tamber = {
  clientOp: { addWorkspace() {} },
  serverOp: { applyServerOp() {} },
}
editorTasks.set('ADD_PROJECT_SCREEN', ({ payload }: { payload: { screen: { id: string } } }) =>
  workspaceManager.addWorkspaceData({ screenId: payload.screen.id }),
)

export function share(connect: () => Connection): void {
  coEditSession.handIn({ oTHelper, tamberOTAdapter: { start() {}, stop() {} }, connect })
  void coEditSession.init('1')
}

export const getShown = async (): Promise<unknown> =>
  withoutDifferences(await serializeCoEditDocument())
export const getShared = (): unknown => withoutDifferences(coEditSession.getDoc())

/** Leaves out what each editor has for itself. */
const withoutDifferences = (document: unknown): unknown =>
  JSON.parse(
    JSON.stringify(document, (key, value: unknown) => (OWN_KEYS.includes(key) ? undefined : value)),
  )
const OWN_KEYS = ['authorId', 'source', 'snapshot', 'contentTitle', 'tamber']

/** Does one thing that somebody may do in an editor. The ids of what it makes begin with the name. */
export function createRandomTasks(roll: Dice, name: string): () => void {
  let count = 0
  const newName = () => `${name}${++count}`
  const choose = <Item>(items: readonly Item[]) => items[roll(items.length)]
  const listScreens = () => getProject().screens.toArray()
  const chooseScreen = () => choose(listScreens())?.id ?? ''
  const currentScreen = () => getProject().screens.get(getProject().currentScreenIndex)
  const screenOf = (id: string) =>
    listScreens().find((one) => [...one.widgetIds, ...one.invisibleWidgetIds].includes(id))
  const widgets = () => [...editorWidgetMap.values()]
  const isSlot = (id: string) =>
    isListViewer(editorWidgetMap.get(editorWidgetMap.get(id)?.parentId ?? '') ?? { type: '' })
  const position = () => ({ x: roll(300), y: roll(600) })
  const property = (key: string, value: unknown) => {
    const widgetId = choose(widgets())?.id
    if (widgetId) act('ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', { widgetId, key, value })
  }

  const screenTasks = [
    () => act('ASYNC_CREATE_PROJECT_SCREEN', { index: roll(getProject().screens.size + 1) }),
    () => act('ASYNC_COPY_PROJECT_SCREEN', { screenId: chooseScreen() }),
    () => act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: roll(4) }),
    () => {
      if (getProject().screens.size < 4) return
      act('ASYNC_REMOVE_PROJECT_SCREEN', { screenId: chooseScreen() })
    },
    () => {
      const [key, value] = choose([
        ['title', newName()],
        ['backgroundColor', `#${roll(9)}`],
      ])!
      act('ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE', {
        screenId: chooseScreen(),
        key: key!,
        value,
      })
    },
    () => act('ASYNC_CHANGE_PROJECT_TITLE', { title: newName() }),
  ]
  const widgetTasks = [
    () =>
      act('ASYNC_INSERT_PROJECT_WIDGET', {
        widgetType: choose(TYPES)!,
        screenId: chooseScreen(),
        position: position(),
      }),
    () => {
      const ids = currentScreen()?.widgetIds ?? []
      const canvas = choose(ids.filter((id) => id.startsWith('CANVAS')))
      const type = roll(3) ? 'ASYNC_INSERT_ACTOR_WIDGET' : 'ASYNC_INSERT_BRUSH_WIDGET'
      if (canvas) act(type, { widgetId: canvas, position: position() })
    },
    () => {
      const screen = currentScreen()
      const source = choose((screen?.widgetIds ?? []).filter((id) => !isSlot(id)))
      const parentId = source && editorWidgetMap.get(source)?.parentId
      const copy = source && cloneScreenWidget(source, [...screen!.widgetIds], parentId)
      if (copy)
        act('ASYNC_COPY_WIDGET_TO_SCREEN', { widgetCloneList: [copy], screenId: screen!.id })
    },
    () => {
      const widgetId = choose(widgets().filter(({ id }) => !isSlot(id)))?.id
      if (!widgetId) return
      act('ASYNC_DELETE_PROJECT_WIDGET', { widgetId, screenId: screenOf(widgetId)?.id })
    },
    () => {
      const ids = currentScreen()?.widgetIds ?? []
      const widgetId = choose(ids.filter((id) => isListViewer(editorWidgetMap.get(id)!)))
      if (!widgetId) return
      act('ASYNC_CHANGE_DATA_VIEWER_TEMPLATE', { widgetId, templateType: choose(templates)! })
    },
    () => {
      const widgetId = choose(widgets())?.id
      if (widgetId) act('ASYNC_UPDATE_PROJECT_WIDGET_TITLE', { widgetId, title: newName() })
    },
    () => property('position', position()),
    () => property('opacity', roll(100)),
    () => property('visible', roll(2) > 0),
    () => property('text', newName()),
  ]
  return () => choose(choose([widgetTasks, widgetTasks, screenTasks])!)!()
}
