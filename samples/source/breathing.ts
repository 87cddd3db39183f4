// A circle to breathe with: it grows while you breathe in and shrinks while you breathe out.
import {
  calculate,
  callProcedure,
  decrease,
  hide,
  increase,
  join,
  procedure,
  repeat,
  setHeight,
  setText,
  setWidth,
  setX,
  setY,
  show,
  variable,
  waitSeconds,
  whenWidget,
} from './blocks.ts'
import { button, text } from './widgets.ts'
import { packWork } from './work.ts'

const CIRCLE = 'NEW_BUTTON_WIDGET_circle'
const START = 'NEW_BUTTON_WIDGET_start'
const WORDS = 'TEXT_WIDGET_words'
const COUNT = 'TEXT_WIDGET_count'
const size = variable('VARIABLE_大小')

const lake = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#14384A"/><stop offset="1" stop-color="#3E8291"/></linearGradient>
<path d="M0 0h360v640H0z" fill="url(#sky)"/>
<path d="M0 500c60-24 120-24 180 0s120 24 180 0v140H0z" fill="#fff" opacity=".06"/>
<path d="M0 540c60 20 120 20 180 0s120-20 180 0v100H0z" fill="#fff" opacity=".06"/>
</svg>`

/** From the middle, wherever the sides are. */
const corner = (middle: number) => calculate(middle, 'MINUS', calculate(size, 'DIVIDE', 2))

export const breathing = packWork({
  id: '1002',
  variables: { VARIABLE_大小: 120, VARIABLE_次数: 0 },
  pictures: { '湖水.svg': lake },
  screens: [
    {
      id: 'SCREEN_breathing',
      title: '深呼吸',
      backgroundColor: '#14384AFF',
      backgroundImage: '湖水.svg',
      widgets: [
        button(CIRCLE, {
          title: '圆',
          at: [120, 200],
          size: [120, 120],
          textVisible: false,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#9AD9DCFF',
        }),
        text(WORDS, {
          title: '提示',
          at: [80, 230],
          size: [200, 60],
          content: '准备好了吗',
          color: '#14384AFF',
          fontSize: 20,
          textAlign: 'center',
        }),
        text(COUNT, {
          title: '次数',
          at: [80, 470],
          size: [200, 40],
          content: '慢慢地，呼吸三次',
          color: '#D5EEF0FF',
          fontSize: 16,
          textAlign: 'center',
        }),
        button(START, {
          title: '开始',
          at: [100, 530],
          size: [160, 48],
          text: '开始',
          textColor: '#14384AFF',
          maxFontSize: 18,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#FFFFFFFF',
        }),
      ],
      procedures: [
        procedure(
          '画圆',
          setWidth(CIRCLE, size),
          setHeight(CIRCLE, size),
          setX(CIRCLE, corner(180)),
          setY(CIRCLE, corner(260)),
        ),
      ],
      events: [
        whenWidget(
          'NEW_BUTTON_WIDGET',
          'onButtonPressPress',
          START,
          hide(START),
          repeat(
            3,
            setText(WORDS, '吸气'),
            repeat(90, increase('VARIABLE_大小', 2), callProcedure('画圆'), waitSeconds(0.02)),
            setText(WORDS, '停一停'),
            waitSeconds(1),
            setText(WORDS, '呼气'),
            repeat(90, decrease('VARIABLE_大小', 2), callProcedure('画圆'), waitSeconds(0.04)),
            increase('VARIABLE_次数'),
            setText(COUNT, join('呼吸了 ', variable('VARIABLE_次数'), ' 次')),
          ),
          setText(WORDS, '真舒服'),
          show(START),
        ),
      ],
    },
  ],
})
