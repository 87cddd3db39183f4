// A work of more than a thousand blocks on five screens, with functions, lists and texts to type over.
import { createScreenRecord } from '#editor/store/createScreenRecord.ts'
import type { PackagedWork, WidgetRecord } from '#work/records.ts'

import { block, join, savedBlocks, text } from '../samples/source/savedBlocks.ts'
import { setWidget, whenPressed } from '../samples/source/widgetBlocks.ts'
import { button, label } from '../samples/source/widgets.ts'

const SCREENS = 5
const BUTTONS = 8

const score = () => block('variables_get', { VAR: 'VARIABLE_分数' })
const names = () => block('array_get', { ARRAY: 'ARRAY_名单' })
const note = () => block('procedures_2_callnoreturn', { NAME: '记下来' })

function makeScreen(number: number) {
  const answer = `NEW_BUTTON_WIDGET_answer${number}`
  const buttons = Array.from({ length: BUTTONS }, (_, at) => `NEW_BUTTON_WIDGET_${number}${at}`)
  const tell = (words: string) => setWidget(answer, 'text', join(text(words), score(), text(' 分')))
  const definition = block('procedures_2_defnoreturn', {
    NAME: '记下来',
    STACK: [
      block('lists_append', { VALUE: join(text('得分 '), score()), ARRAY: names() }),
      block('variables_change', { VAR: 'VARIABLE_分数', METHOD: 'increase', VALUE: 1 }),
      tell('现在有 '),
    ],
  })
  const handlers = buttons.map((id) => {
    const x = block('math_operation', { A: score(), OP: 'ADD', B: 20 })
    const move = setWidget(id, '__position', x, { POSITION_TYPE: 'positionX' })
    return whenPressed(
      id,
      tell('按了一下，'),
      block('loop_finitely', { TIMES: 3, DO: [note(), block('sleep', { SECONDS: 0.1 }), move] }),
      block('lists_append', { VALUE: text('完'), ARRAY: names() }),
      note(),
      note(),
      tell('一共 '),
    )
  })
  const widgets: WidgetRecord[] = [
    label(answer, { title: '答案', at: [20, 40], size: [320, 48], text: '按一个按钮' }),
    ...buttons.map((id, at) => {
      const place: [number, number] = [20 + 110 * (at % 3), 120 + 80 * Math.floor(at / 3)]
      return button(id, { title: `按钮${at + 1}`, at: place, size: [100, 48] })
    }),
  ]
  const screen = {
    ...createScreenRecord(`屏幕${number}`),
    id: `SCREEN_${number}`,
    widgetIds: widgets.map(({ id }) => id),
  }
  return { screen, widgets, blocks: savedBlocks(definition, ...handlers) }
}

const screens = Array.from({ length: SCREENS }, (_, index) => makeScreen(index + 1))

export const largeWork: PackagedWork = {
  version: 3,
  screenList: screens.map(({ screen }) => screen),
  widgetMap: Object.fromEntries(
    screens.flatMap(({ widgets }) => widgets.map((widget) => [widget.id, widget])),
  ),
  variableMap: { VARIABLE_分数: 0, ARRAY_名单: [] },
  blockJsonMap: Object.fromEntries(screens.map(({ screen, blocks }) => [screen.id, blocks])),
  blockCode: '',
}
