// The phone steers a bee: it flies to where the phone leans.
import {
  calculate,
  callProcedure,
  compare,
  decrease,
  gravity,
  hide,
  increase,
  join,
  procedure,
  randomInteger,
  repeat,
  repeatWhile,
  setPicture,
  setText,
  setVariable,
  setX,
  setY,
  show,
  variable,
  vibrate,
  waitSeconds,
  when,
  whenWidget,
  type Block,
} from '../blocks.ts'
import { button, card, picture, text } from '../widgets.ts'
import { packWork } from '../work.ts'
import { pictures } from './pictures.ts'

const BEE = 'IMAGE_WIDGET_bee'
const FLOWER = 'IMAGE_WIDGET_flower'
const HONEY = 'TEXT_WIDGET_honey'
const TIME = 'TEXT_WIDGET_time'
const START = 'NEW_BUTTON_WIDGET_start'
const NOTE = 'IMAGE_WIDGET_note'
const NOTE_TITLE = 'TEXT_WIDGET_title'
const NOTE_TEXT = 'TEXT_WIDGET_words'

const INK = '#3F4B2EFF'
const SECONDS = 30

const [beeX, beeY, flowerX, flowerY, honey, time, level] = [
  '蜜蜂横',
  '蜜蜂竖',
  '花横',
  '花竖',
  '花蜜',
  '时间',
  '拿法',
].map((name) => `VARIABLE_${name}`) as [string, string, string, string, string, string, string]

const square = (side: Block) => calculate(side, 'POWER', 2)
const distance = (one: string, other: string) => calculate(variable(one), 'MINUS', variable(other))

/** Turns back at the edge of the meadow. */
const keepBetween = (least: number, most: number, place: string) => [
  when(compare(variable(place), 'LT', least), [setVariable(place, least)]),
  when(compare(variable(place), 'GT', most), [setVariable(place, most)]),
]

const note = [NOTE, NOTE_TITLE, NOTE_TEXT, START]

export const bee = packWork({
  id: '1009',
  variables: {
    [beeX]: 144,
    [beeY]: 300,
    [flowerX]: 144,
    [flowerY]: 120,
    [honey]: 0,
    [time]: 0,
    [level]: 0,
  },
  pictures,
  screens: [
    {
      id: 'SCREEN_meadow',
      title: '草地',
      backgroundColor: '#A9CF82FF',
      backgroundImage: '草地.svg',
      widgets: [
        text(HONEY, {
          title: '花蜜',
          at: [24, 24],
          size: [180, 44],
          content: '花蜜 0',
          color: INK,
          fontSize: 24,
        }),
        text(TIME, {
          title: '时间',
          at: [236, 24],
          size: [100, 44],
          content: `${SECONDS} 秒`,
          color: INK,
          fontSize: 18,
          textAlign: 'right',
        }),
        picture(FLOWER, { title: '花', at: [144, 100], size: [72, 72], fileId: '花1.svg' }),
        picture(BEE, { title: '蜜蜂', at: [144, 190], size: [72, 72], fileId: '蜜蜂.svg' }),
        card(NOTE, { title: '纸条', at: [36, 290], size: [288, 214], borderRadius: 26 }),
        text(NOTE_TITLE, {
          title: '标题',
          at: [56, 308],
          size: [248, 48],
          content: '采蜜去',
          color: INK,
          fontSize: 26,
          textAlign: 'center',
        }),
        text(NOTE_TEXT, {
          title: '说明',
          at: [56, 356],
          size: [248, 56],
          content: '手机往哪边倾斜，\n蜜蜂就往哪边飞。',
          color: '#7A8568FF',
          fontSize: 16,
          textAlign: 'center',
        }),
        button(START, {
          title: '开始',
          at: [100, 430],
          size: [160, 48],
          text: '起飞',
          textColor: '#4A3426FF',
          maxFontSize: 18,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#FFC53DFF',
        }),
      ],
      procedures: [
        procedure(
          '开一朵花',
          setVariable(flowerX, randomInteger(16, 272)),
          setVariable(flowerY, randomInteger(80, 552)),
          setPicture(FLOWER, join('花', randomInteger(1, 3), '.svg')),
          setX(FLOWER, variable(flowerX)),
          setY(FLOWER, variable(flowerY)),
        ),
        procedure(
          '飞',
          decrease(beeX, gravity('X')),
          increase(beeY, calculate(gravity('Y'), 'MINUS', variable(level))),
          ...keepBetween(0, 288, beeX),
          ...keepBetween(64, 568, beeY),
          setX(BEE, variable(beeX)),
          setY(BEE, variable(beeY)),
        ),
        procedure(
          '采蜜',
          increase(honey),
          setText(HONEY, join('花蜜 ', variable(honey))),
          vibrate(0.1),
          callProcedure('开一朵花'),
        ),
      ],
      events: [
        whenWidget(
          'NEW_BUTTON_WIDGET',
          'onButtonPressPress',
          START,
          ...note.map(hide),
          setVariable(honey, 0),
          setText(HONEY, '花蜜 0'),
          setVariable(time, SECONDS),
          // However the phone is held now: that is level.
          setVariable(level, gravity('Y')),
          callProcedure('开一朵花'),
          repeatWhile(
            compare(variable(time), 'GT', 0),
            callProcedure('飞'),
            when(
              compare(
                calculate(square(distance(beeX, flowerX)), 'ADD', square(distance(beeY, flowerY))),
                'LT',
                40 ** 2,
              ),
              [callProcedure('采蜜')],
            ),
          ),
          setText(NOTE_TITLE, join('采到 ', variable(honey), ' 滴花蜜')),
          setText(NOTE_TEXT, '蜂巢里的大家都夸你。\n再去一次吗？'),
          ...note.map(show),
        ),
        whenWidget(
          'NEW_BUTTON_WIDGET',
          'onButtonPressPress',
          START,
          repeat(
            SECONDS,
            waitSeconds(1),
            decrease(time),
            setText(TIME, join(variable(time), ' 秒')),
          ),
        ),
      ],
    },
  ],
})
