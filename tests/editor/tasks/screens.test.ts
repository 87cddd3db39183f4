import { expect, test } from 'vitest'

import { workspaceManager } from '#editor/blocklang/workspaces/workspaceManager.ts'
import { editorStore } from '#editor/store/editorStore.ts'
import { editorWidgetMap } from '#work/editorWidgetMap.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'
import { act, getProject, listenAsCoEditor, openBlankProject } from './openBlankProject.ts'

const listScreens = () => getProject().screens.toArray()
const readTitles = () => listScreens().map(({ title }) => title)
const titleOf = (screenId: string) => listScreens().find(({ id }) => id === screenId)?.title

test.each([
  { current: 2, removed: 0, next: 'C' },
  { current: 1, removed: 1, next: 'C' },
  { current: 2, removed: 2, next: 'B' },
  { current: 0, removed: 2, next: 'A' },
])(
  'removing screen $removed while $current is current shows $next',
  ({ current, removed, next }) => {
    const screens = openBlankProject('A', 'B', 'C')
    act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: current })
    act('ASYNC_REMOVE_PROJECT_SCREEN', { screenId: screens[removed]!.id })
    expect(listScreens()[getProject().currentScreenIndex]?.title).toBe(next)
    expect(titleOf(workspaceManager.getCurrentScreenId())).toBe(next)
  },
)

test('a copied screen has widgets, variables and blocks of its own', () => {
  const [home] = openBlankProject('屏幕1', '屏幕2')
  const screenId = home!.id
  const variable = { id: 'VARIABLE_1', name: '分数', defaultValue: 0, screenId }
  act('ADD_PRIMITIVE_VARIABLE', { ...variable, variableType: 'SCREEN' })
  const position = { x: 1, y: 2 }
  act('ASYNC_INSERT_PROJECT_WIDGET', { widgetType: 'NEW_BUTTON_WIDGET', screenId, position })
  act('ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE', {
    screenId,
    key: 'backgroundColor',
    value: '#00ff00ff',
  })
  const [button] = listScreens()[0]!.widgetIds
  workspaceManager.setWorkspaceDataByScreenId(screenId, {
    workspaceJson: savedBlocks(
      block('widget_get', { WIDGET_ID: button! }, { id: 'get' }),
      block('variables_get', { VAR: 'VARIABLE_1' }),
      block('widget_get', { WIDGET_ID: 'elsewhere' }),
    ),
  })
  const told = listenAsCoEditor()
  act('ASYNC_COPY_PROJECT_SCREEN', { screenId })

  const copy = listScreens()[1]!
  expect(readTitles()).toEqual(['屏幕1', '屏幕3', '屏幕2'])
  expect(copy.backgroundColor).toBe('#00ff00ff')
  const [newButton, newVariable] = [copy.widgetIds[0], copy.primitiveVariables[0]!]
  expect([newButton, newVariable.id]).not.toEqual([button, 'VARIABLE_1'])
  const { blocks } = workspaceManager.getWorkspacesRecord()[copy.id]!.workspaceJson
  expect(Object.keys(blocks)).not.toContain('get')
  expect(Object.values(blocks).map(({ fields }) => fields.WIDGET_ID ?? fields.VAR)).toEqual([
    newButton,
    newVariable.id,
    'elsewhere',
  ])
  const workspace = workspaceManager.getWorkspacesRecord()[copy.id]
  expect(told).toEqual([['addScreen', copy, 1, workspace]])

  const listWatched = () => editorStore.getState().dataWatch.variableList.map(({ id }) => id)
  expect(listWatched()).toContain(newVariable.id)
  act('ASYNC_REMOVE_PROJECT_SCREEN', { screenId: copy.id })
  expect(listWatched()).not.toContain(newVariable.id)
  expect([...editorWidgetMap.keys()]).toEqual([button])
})

test('a co-editor who names a screen before it comes leaves the current one', () => {
  const [a, b] = openBlankProject('A', 'B').map(({ id }) => id)
  act('ASYNC_SET_PROJECT_CURRENT_SCREEN_INDEX', { index: 1 })
  act('SORT_SCREEN_BY_SCREEN_IDS', { screenIds: ['later', a!, b!] })
  act('SORT_SCREEN_BY_SCREEN_IDS', { screenIds: [b!, 'later', a!] })
  expect([readTitles(), getProject().currentScreenIndex]).toEqual([['B', 'A'], 0])
})

test("a screen's new name marks the project as changed and reaches co-editors, unless it came from one", () => {
  const [home] = openBlankProject('A')
  const told = listenAsCoEditor()
  const property = { screenId: home!.id, key: 'title' }
  act('SET_PROJECT_MODIFIED', false)
  act('ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE', { ...property, value: 'B', isEmitOT: false })
  expect([readTitles(), told]).toEqual([['B'], []])
  expect(editorStore.getState().common.isProjectModified).toBe(true)
  act('ASYNC_UPDATE_PROJECT_SCREEN_COMMON_ATTRIBUTE', { ...property, value: 'C' })
  expect(told).toEqual([['updateScreenStyle', home!.id, 'title', 'C']])
})
