import { expect, test } from 'vitest'

import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { cloneScreenWidget } from '#editor/store/widgets/cloneScreenWidget.ts'
import { editorWidgetMap, getParentWidget, getWidgetById } from '#work/editorWidgetMap.ts'
import { isListViewer, type TemplateSlotMap } from '#work/listViewerTemplates.ts'
import type { WidgetRecord } from '#work/records.ts'
import { ListViewerTemplate } from '#work/widgetTypes.ts'

import { makeDice, seeds } from '../../dice.ts'
import { act, getProject, offerWidgetType, openBlankProject } from './openBlankProject.ts'

const TYPES = [
  'NEW_BUTTON_WIDGET',
  'CANVAS_WIDGET',
  'CANVAS_WIDGET',
  'NEW_LIST_VIEWER_WIDGET',
  'TIMER_WIDGET',
  'TABLE_DATA_WIDGET',
]
const templates = Object.values(ListViewerTemplate)
for (const type of ['ACTOR_WIDGET', 'BRUSH_WIDGET', 'TEXT_WIDGET']) offerWidgetType(type)
offerWidgetType('NEW_LIST_VIEWER_WIDGET', {
  attributes: { templateType: templates[3], dataSource: '' },
})
offerWidgetType('TIMER_WIDGET', { isInvisibleWidget: true })
offerWidgetType('TABLE_DATA_WIDGET', { isInvisibleWidget: true, isGlobalWidget: true })

const listScreens = () => getProject().screens.toArray()
const listWidgets = () => [...editorWidgetMap.values()]
const screenOf = (widgetId: string) =>
  listScreens().find(({ widgetIds, invisibleWidgetIds }) =>
    [...widgetIds, ...invisibleWidgetIds].includes(widgetId),
  )
const currentId = () => getProject().screens.get(getProject().currentScreenIndex)?.id

test.each(seeds(12))('a project stays whole through random edits, seed %d', (seed) => {
  const roll = makeDice(seed)
  const choose = <Item>(items: readonly Item[]) => items[roll(items.length)]
  const chooseScreen = () => choose(listScreens())!.id
  const isSlot = ({ id }: WidgetRecord) => isListViewer(getParentWidget(id) ?? { type: '' })
  const chooseWidget = (isFit: (widget: WidgetRecord) => boolean = () => true) =>
    choose(listWidgets().filter((widget) => !isSlot(widget) && isFit(widget)))
  const position = () => ({ x: roll(300), y: roll(600) })

  const changeScreens = [
    () => act('ASYNC_CREATE_PROJECT_SCREEN', { index: roll(getProject().screens.size + 1) }),
    () => act('ASYNC_COPY_PROJECT_SCREEN', { screenId: chooseScreen() }),
    () => act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: roll(4) }),
    () => {
      if (getProject().screens.size < 2) return
      act('ASYNC_REMOVE_PROJECT_SCREEN', { screenId: chooseScreen(), isEmitOT: roll(2) > 0 })
    },
    () => {
      const ids = listScreens().map(({ id }) => id)
      ids.splice(roll(ids.length), 0, ids.pop()!, 'comes later')
      act('SORT_SCREEN_BY_SCREEN_IDS', { screenIds: ids })
    },
  ]
  const changeWidgets = [
    () => {
      const widgetType = choose(TYPES)!
      const place = { screenId: chooseScreen(), position: position() }
      act('ASYNC_INSERT_PROJECT_WIDGET', { widgetType, ...place })
    },
    () => {
      const canvas = chooseWidget(
        ({ id, type }) => type === 'CANVAS_WIDGET' && screenOf(id)?.id === currentId(),
      )
      const type = roll(3) ? 'ASYNC_INSERT_ACTOR_WIDGET' : 'ASYNC_INSERT_BRUSH_WIDGET'
      if (canvas) act(type, { widgetId: canvas.id, position: position() })
    },
    () => {
      const source = chooseWidget(({ id }) => screenOf(id)?.widgetIds.includes(id) ?? false)
      const screen = source && screenOf(source.id)!
      const screenId = source?.parentId ? screen!.id : chooseScreen()
      if (source?.parentId && screenId !== currentId()) return
      const copy = source && cloneScreenWidget(source.id, [...screen!.widgetIds], source.parentId)
      if (copy) act('ASYNC_COPY_WIDGET_TO_SCREEN', { widgetCloneList: [copy], screenId })
    },
    () => {
      const widget = chooseWidget()
      if (!widget) return
      const screenId = screenOf(widget.id)?.id
      act('ASYNC_DELETE_PROJECT_WIDGET', { widgetId: widget.id, screenId, isEmitOT: roll(2) > 0 })
    },
    () => {
      const widgetId = chooseWidget(isListViewer)?.id
      if (!widgetId || screenOf(widgetId)?.id !== currentId()) return
      act('ASYNC_CHANGE_DATA_VIEWER_TEMPLATE', { widgetId, templateType: choose(templates)! })
    },
    () => {
      const [viewer, table] = [isListViewer, isTable].map(chooseWidget)
      const property = { widgetId: viewer?.id ?? '', key: 'dataSource', value: table?.id ?? '' }
      act('ASYNC_UPDATE_PROJECT_WIDGET_COMMON_ATTRIBUTE', property)
    },
  ]

  let count = 0
  const changeVariables = [
    () => {
      const place = {
        variableType: roll(3) ? 'SCREEN' : 'GLOBAL',
        screenId: chooseScreen(),
      } as const
      const id = `VARIABLE_${++count}`
      act('ASYNC_ADD_PRIMITIVE_VARIABLE', { ...place, id, name: id, defaultValue: 0 })
    },
    () => {
      const screen = choose(listScreens().filter((one) => one.primitiveVariables.length))
      const id = choose(screen?.primitiveVariables ?? [])?.id
      const place = { variableType: 'SCREEN', screenId: screen?.id } as const
      if (id) act('ASYNC_DELETE_PRIMITIVE_VARIABLE', { ...place, id })
    },
  ]

  openBlankProject('首页')
  for (let edit = 1; edit <= 150; edit++) {
    choose(
      choose([changeWidgets, changeWidgets, changeWidgets, changeVariables, changeScreens])!,
    )!()
    expect(findFaults(), `edit ${edit}`).toEqual([])
  }
})

const isTable = ({ type }: { type: string }) => type === 'TABLE_DATA_WIDGET'

function findFaults(): string[] {
  const { globalWidgetIds, selectedWidgetId, globalVariableList } = getProject()
  const screens = listScreens()
  const listed = [
    ...globalWidgetIds,
    ...screens.flatMap(({ widgetIds, invisibleWidgetIds }) => [
      ...widgetIds,
      ...invisibleWidgetIds,
    ]),
  ]
  const watched = editorStore.getState().dataWatch.variableList.toArray()
  const sorted = (ids: Iterable<string>) => [...ids].sort().join()
  const idsOf = (items: readonly { id: string }[]) => sorted(items.map(({ id }) => id))
  const variables = [...globalVariableList, ...screens.flatMap((one) => one.primitiveVariables)]
  const faults = {
    'each widget stands in one list': sorted(listed) === sorted(editorWidgetMap.keys()),
    'each screen has blocks':
      idsOf(screens) === sorted(Object.keys(workspaceManager.getWorkspacesRecord())),
    "the current screen's blocks are on show":
      workspaceManager.getCurrentScreenId() === currentId(),
    'the selected widget is there': !selectedWidgetId || editorWidgetMap.has(selectedWidgetId),
    'all data is watched':
      idsOf(watched) === idsOf([...variables, ...listWidgets().filter(isTable)]),
    'children and their holders name each other': listWidgets().every(
      ({ id, parentId, widgetIds = [] }) =>
        (!parentId || getWidgetById(parentId)?.widgetIds?.includes(id)) &&
        widgetIds.every(
          (child) => getWidgetById(child)?.parentId === id && screenOf(child) === screenOf(id),
        ),
    ),
    'list viewers know their slots and a table that is there': listWidgets()
      .filter(isListViewer)
      .every(({ widgetIds, attributes }) => {
        const slots = Object.values(attributes.templateSlotMap as TemplateSlotMap)
        const { dataSource } = attributes as { dataSource?: string }
        return (
          sorted(slots.map(({ widgetId }) => widgetId)) === sorted(widgetIds!) &&
          (!dataSource || editorWidgetMap.has(dataSource))
        )
      }),
  }
  return Object.entries(faults).flatMap(([rule, holds]) => (holds ? [] : rule))
}
