import type { ProjectJson } from '#editor/project/savedProject.ts'
import type { SavedScreen } from '#editor/project/savedScreens.ts'
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import type { VariableRecord } from '#editor/store/records.ts'
import type { WidgetRecord } from '#work/records.ts'

import { block, savedBlocks } from '../../../samples/source/savedBlocks.ts'
import { makeDice } from '../../dice.ts'

const WORDS = ['', '分数', 'a b', '👩‍🚀', '<b>"\\', '__proto__', 'constructor', '\u2028', '0']

/** A saved project exactly as the editor writes it; the same for the same seed. */
export function randomProject(seed: number): ProjectJson {
  const roll = makeDice(seed)
  let count = 0
  const newId = (prefix: string) => `${prefix}_${++count}`
  const choose = <Item>(items: readonly Item[]) => items[roll(items.length)]!
  const some = <Item>(make: () => Item): Item[] => Array.from({ length: roll(4) }, make)

  const value = (depth = 0): unknown => {
    const kind = roll(depth > 2 ? 4 : 6)
    if (kind === 4) return some(() => value(depth + 1))
    // Unlike a plain assignment this keeps the key "__proto__".
    if (kind === 5) return Object.fromEntries(some(() => [choose(WORDS), value(depth + 1)]))
    return [roll(100) / 8, roll(2) === 0, null, choose(WORDS)][kind]
  }
  const variable = (): VariableRecord => {
    const defaultValue = value()
    return { id: newId('VAR'), name: choose(WORDS), defaultValue, value: defaultValue }
  }
  const widget = (type: string, more: Partial<WidgetRecord> = {}): WidgetRecord => ({
    id: newId(type),
    type,
    title: choose(WORDS),
    position: { x: roll(360), y: roll(640) / 2 },
    size: { width: roll(360), height: roll(640) },
    visible: roll(2) === 0,
    attributes: { content: value(), [choose(WORDS)]: value() },
    ...more,
  })

  const screen = (): SavedScreen => {
    const canvas = widget('CANVAS_WIDGET')
    const actors = some(() => widget('ACTOR_WIDGET', { parentId: canvas.id }))
    canvas.widgetIds = actors.map(({ id }) => id)
    const visible = [...some(() => widget('NEW_BUTTON_WIDGET')), canvas, ...actors]
    const invisible = some(() => widget('TIMER_WIDGET'))
    return {
      ...createScreenRecord(choose(WORDS)),
      id: newId('SCREEN'),
      widgetIds: [...visible.map(({ id }) => id), 'gone'],
      invisibleWidgetIds: invisible.map(({ id }) => id),
      snapshot: choose(['', 'http://files/1.png']),
      primitiveVariables: some(variable),
      arrayVariables: some(variable),
      objectVariables: some(variable),
      broadcasts: some(() => choose(WORDS)),
      ...(roll(2) && { futureKey: value() }),
      widgets: Object.fromEntries([...visible, ...invisible].map((one) => [one.id, one])),
    }
  }

  const screens = [screen(), ...some(screen)]
  const storages = some(() => widget('CLOUD_STORAGE_WIDGET', { attributes: { fields: [] } }))
  const globals = [...some(() => widget('LOCAL_STORAGE_WIDGET')), ...storages]
  const workspace = (screenId: string, isFirst: boolean) => ({
    screenId,
    workspaceJson: savedBlocks(
      ...some(() => block('loop_finitely', { TIMES: roll(9), DO: [block('break_loop')] })),
      ...(isFirst ? storages.map(({ id }) => block('widget_get', { WIDGET_ID: id })) : []),
    ),
    workspaceOffset: { x: -roll(900), y: roll(900) / 4 },
  })
  const local = `data:image/png;base64,${btoa(String(seed))}`
  return {
    title: choose(WORDS),
    version: 3,
    screens: Object.fromEntries(screens.map((one) => [one.id, one])),
    screenIds: screens.map(({ id }) => id),
    tamber: Object.fromEntries(screens.map(({ id }, index) => [id, workspace(id, index === 0)])),
    imageFileList: some(() => ({
      id: newId('cat') + '.png',
      extension: '.png',
      ...(roll(2) ? { cdnUrl: 'http://files/2.png' } : { cdnUrl: '', source: local }),
    })),
    soundFileList: some(() => ({ id: newId('a'), name: choose(WORDS), cdnUrl: 'http://files/a' })),
    iconFileList: some(() => ({ id: newId('ICON'), name: choose(WORDS), cdnUrl: '', md5: '' })),
    fontFileList: [],
    globalVariableList: some(variable),
    globalArrayList: some(variable),
    globalObjectList: some(variable),
    globalWidgetIds: globals.map(({ id }) => id),
    globalWidgets: Object.fromEntries(globals.map((one) => [one.id, one])),
    extensionWidgetList: [],
    unsafeExtensionWidgetList: [],
    sourceTag: choose([1, 2, 3, 4]),
    sourceId: choose(WORDS),
  }
}
