// What shall we eat today? A wheel decides that its author wrote as a widget of his own.
import { readFileSync } from 'node:fs'

import {
  callMethod,
  compare,
  join,
  lengthOf,
  property,
  setProperty,
  setText,
  when,
  whenWidget,
  whenWidgetTells,
} from '../blocks.ts'
import { button, card, extensionWidget, text, textInput } from '../widgets.ts'
import { packWork } from '../work.ts'

const TYPE = 'UNSAFE_EXTENSION_LUCKY_WHEEL'
const WHEEL = `${TYPE}_1`
const SPIN = 'NEW_BUTTON_WIDGET_spin'
const ADD = 'NEW_BUTTON_WIDGET_add'
const WISH = 'INPUT_WIDGET_wish'
const ANSWER = 'TEXT_WIDGET_answer'
const INK = '#5A3E2BFF'

const table = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<path d="M0 0h360v640H0z" fill="#FFE9CF"/>
<path d="M0 0h360v640H0z" fill="url(#cloth)"/>
<defs><pattern id="cloth" width="48" height="48" patternUnits="userSpaceOnUse">
<path d="M0 0h24v48H0zM0 0h48v24H0z" fill="#FFD9AE" opacity=".45"/></pattern></defs>
</svg>`

const roundButton = (id: string, content: string, at: [number, number], width: number) =>
  button(id, {
    title: content,
    at,
    size: [width, 48],
    text: content,
    textColor: '#FFFFFFFF',
    maxFontSize: 18,
    templateMode: 'CIRCLE_FILL',
    backgroundColor: '#E4573DFF',
  })

const pressed = 'onButtonPressPress'

export const wheel = packWork({
  id: '1005',
  pictures: { '桌布.svg': table },
  extensionWidgets: { [TYPE]: readFileSync('samples/source/wheel/luckyWheel.jsx', 'utf8') },
  screens: [
    {
      id: 'SCREEN_wheel',
      title: '今天吃什么',
      backgroundColor: '#FFE9CFFF',
      backgroundImage: '桌布.svg',
      widgets: [
        text(ANSWER, {
          title: '答案',
          at: [20, 30],
          size: [320, 56],
          content: '今天吃什么？',
          color: INK,
          fontSize: 30,
          textAlign: 'center',
        }),
        extensionWidget(WHEEL, TYPE, {
          title: '转盘',
          at: [20, 104],
          size: [320, 320],
          options: '火锅\n饺子\n炒饭\n寿司\n汤面\n沙拉',
          angle: 0,
        }),
        roundButton(SPIN, '转一转', [110, 448], 140),
        card('IMAGE_WIDGET_card', { title: '卡片', at: [20, 536], size: [320, 72] }),
        textInput(WISH, {
          title: '新菜',
          at: [34, 550],
          size: [190, 44],
          placeholder: '还想吃……',
          fontSize: 16,
          backgroundColor: '#E4573DFF',
        }),
        roundButton(ADD, '加上', [236, 548], 90),
      ],
      events: [
        whenWidget('NEW_BUTTON_WIDGET', pressed, SPIN, callMethod(WHEEL, 'spin')),
        whenWidgetTells(TYPE, 'onStop', WHEEL, 'option', (option) => [
          setText(ANSWER, join('今天吃', option, '！')),
        ]),
        whenWidget(
          'NEW_BUTTON_WIDGET',
          pressed,
          ADD,
          when(compare(lengthOf(property(WISH, 'value')), 'GT', 0), [
            setProperty(
              WHEEL,
              'options',
              join(property(WHEEL, 'options'), '\n', property(WISH, 'value')),
            ),
            setProperty(WISH, 'value', ''),
          ]),
        ),
      ],
    },
  ],
})
