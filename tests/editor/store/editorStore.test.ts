/*
 * Runs actions through the root reducer and looks at the state that comes out. Apart from the two
 * enumerations read in the first test, each case folds its actions over a fresh initial state, so
 * no case depends on the shared store or on another case. Several cases compare identity or order,
 * because pages rely on unchanged state staying the same object and on a selection staying with
 * its screen.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'

import type { EditorAction } from '#editor/store/actions/editorActions.ts'
import { editorRootReducer, type EditorState } from '#editor/store/editorStore.ts'
import { UiVisibility, VariableScope } from '#editor/store/enumerations.ts'
import type { ProjectScreen } from '#editor/store/records.ts'
import { selectCurrentScreenId } from '#editor/store/selectors.ts'

/**
 * An undefined state together with an action of no known type yields the initial state, from which
 * the actions are then applied in turn.
 */
const reduce = (...actions: EditorAction[]): EditorState =>
  actions.reduce<EditorState>(editorRootReducer, editorRootReducer(undefined, { type: '' }))

const addScreen = (id: string, index?: number): EditorAction => ({
  type: 'ADD_PROJECT_SCREEN',
  payload: { screen: { id, primitiveVariables: [] } as unknown as ProjectScreen, index },
})
const variable = { id: 'v', name: 'a', defaultValue: '0', variableType: 'GLOBAL' } as const

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue(undefined)
})

test('a page reads choices by their names, and the names of numbers', () => {
  expect(VariableScope.SCREEN).toBe('SCREEN')
  expect(UiVisibility).toMatchObject({ ReadOnly: 2, 2: 'ReadOnly' })
})

test('an action that nobody knows leaves the very same state', () => {
  const state = reduce()
  // Every plain object inherits `constructor`, so a handler looked up by type without an
  // own-property check would find a function here. `toBe` demands the same object, not an equal
  // copy.
  expect(editorRootReducer(state, { type: 'constructor' })).toBe(state)
})

test('a page hears of each request to draw it anew, also of two in one millisecond', () => {
  vi.useFakeTimers({ now: 1 })
  onTestFinished(() => void vi.useRealTimers())
  // The clock stands still at 1, so a plain timestamp would be 1 for every request. The mark has
  // to grow each time instead: 1, 2, 3.
  const marks = [1, 2, 3].map((count) => {
    const requests = Array.from({ length: count }, () => ({ type: 'UPDATE_PREVIEW_AREA' }) as const)
    return reduce(...requests).common.previewAreaUpdatedAt
  })
  expect(marks).toEqual([1, 2, 3])
})

test.each([
  { from: 0, to: 2, current: 0, order: 'BCA' },
  { from: 0, to: 2, current: 1, order: 'BCA' },
  { from: 2, to: 0, current: -1, order: 'CAB' },
])('moving screen $from to $to keeps screen $current on show', ({ from, to, current, order }) => {
  // `A` is inserted in front and `C` appended, giving ABC. Moving 0 to 2 gives BCA: if A was on
  // show its index turns from 0 into 2, and if B was, from 1 into 0.
  const before = reduce(addScreen('B'), addScreen('A', 0), addScreen('C'), {
    type: 'SET_PROJECT_CURRENT_SCREEN_INDEX',
    payload: current,
  })
  const after = editorRootReducer(before, { type: 'MOVE_PROJECT_SCREEN', payload: { from, to } })
  expect(after.project.screens.map(({ id }) => id).join('')).toBe(order)
  expect(selectCurrentScreenId(after)).toBe(selectCurrentScreenId(before))
})

test('a change for a screen that is gone reaches no other screen', () => {
  const screenId = 'gone'
  const { project } = reduce(
    addScreen('A'),
    { type: 'UPDATE_PROJECT_SCREEN_TITLE', payload: { screenId, title: 'x' } },
    { type: 'DELETE_PROJECT_SCREEN', payload: { screenId } },
    { type: 'ADD_PRIMITIVE_VARIABLE', payload: { ...variable, variableType: 'SCREEN', screenId } },
  )
  // `A` is the only screen, so a failed lookup that fell back to some position would show here as
  // a new title, a deleted screen or an added variable.
  expect(project.screens.toArray()).toEqual([{ id: 'A', primitiveVariables: [] }])
})

test('a global variable that only a screen holds is renamed there', () => {
  const { project } = reduce(
    addScreen('A'),
    {
      type: 'ADD_PRIMITIVE_VARIABLE',
      payload: { ...variable, variableType: 'SCREEN', screenId: 'A' },
    },
    { type: 'SET_PRIMITIVE_VARIABLE_NAME', payload: { ...variable, name: 'b', screenId: 'A' } },
  )
  expect(project.screens.first()?.primitiveVariables).toEqual([
    { id: 'v', name: 'b', defaultValue: '0', value: '0' },
  ])
})

test('a pop-up closes also when its block fails, and tells the block once', () => {
  const onHide = vi.fn<() => void>(() => {
    throw new Error('the block is gone')
  })
  const { block } = reduce(
    { type: 'SHOW_BLOCKS_DROPDOWN', payload: { onHide } } as unknown as EditorAction,
    { type: 'HIDE_BLOCKS_DROPDOWN' },
    { type: 'HIDE_BLOCKS_DROPDOWN' },
  )
  expect(block.dropdown.visible).toBe(false)
  expect(onHide).toHaveBeenCalledTimes(1)
})

test('changing one part of the surface leaves all others', () => {
  const { uiConfig } = reduce({
    type: 'UPDATE_UI_CONFIG',
    payload: { header: { cloudDBManager: 1 }, unknown: 1 },
  })
  // The update is merged level by level: `save` and the nested `saveAs` keep their defaults, and a
  // key that the configuration does not have is dropped.
  expect(uiConfig.header).toMatchObject({ cloudDBManager: 1, save: 0, file: { saveAs: 0 } })
  expect(uiConfig).not.toHaveProperty('unknown')
})

test('a floating icon is replaced at its place, and no name is taken twice', () => {
  const icon = (name: string) => ({ type: 'ADD_FLOAT_ICON', payload: { name } }) as EditorAction
  const { common } = reduce(icon('A'), icon('B'), icon('A'), {
    type: 'REPLACE_FLOAT_ICON',
    payload: { name: 'A', icon: { name: 'A', visible: false } },
  })
  // Adding `A` again makes no third icon. The replacement keeps the first place and gets
  // `withClose: false` filled in, while `B` stays as it was added.
  expect(common.floatMiniIcons.temporaryIcons).toEqual([
    { name: 'A', withClose: false, visible: false },
    { name: 'B' },
  ])
})
