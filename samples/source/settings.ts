// A page of settings that the phone remembers: close the app, open it again, and all is as it was.
import {
  callProcedure,
  compare,
  join,
  procedure,
  procedureWith,
  parameter,
  setText,
  statement,
  store,
  stored,
  value,
  when,
  whenScreenOpens,
  whenSlid,
  whenSwitched,
  whenTyped,
  whenWidget,
  type Input,
} from './blocks.ts'
import { button, card, localDocument, slider, text, textInput, toggle } from './widgets.ts'
import { packWork } from './work.ts'

/**
 * The same id goes into every stored and store block and into packWork, so that the blocks read
 * and write under the id the work is packed with.
 */
const WORK = '1004'
/**
 * Names the invisible document widget on the screen, and every read and write refers to it by this
 * id.
 */
const DOCUMENT = 'NEW_LOCAL_STORAGE_WIDGET_settings'

const INK = '#28334AFF'
const FAINT = '#8592A8FF'
const CONTROL = '#5F7396FF'

/**
 * Each colour is both the fill of a swatch and the text that gets stored. The tick compares the
 * two as strings, so a colour edited here no longer matches a value stored before, and no swatch
 * is ticked until another is chosen.
 */
const COLOURS = ['#4F83E3FF', '#35A58AFF', '#E58A4EFF', '#B06AC4FF']

/**
 * Starting content of the local document, and also what the reset button writes back, entry by
 * entry. Switches are kept as the words 开 and 关, not as booleans. The first swatch is the default
 * colour, so that its tick has something to match.
 */
const DEFAULTS = { 昵称: '小雨', 深色: '关', 提醒: '开', 字号: 18, 颜色: COLOURS[0]! }

/**
 * Limits keys to those of DEFAULTS, so a misspelt one fails the type check. Object.entries gives
 * plain strings, which is why the reset handler needs a cast.
 */
type Setting = keyof typeof DEFAULTS

/**
 * Gives a block that reads the document when the work runs, not a value known here. It can thus be
 * placed anywhere in the screen's procedures.
 */
const read = (key: Setting) => stored(WORK, DOCUMENT, key)
/**
 * Changes nothing on the screen by itself. Each handler that uses it calls a procedure afterwards,
 * which shows the new value.
 */
const keep = (key: Setting, to: Input) => store(WORK, DOCUMENT, key, to)
/**
 * Anything other than 开 counts as off, so whatever writes a switch must use exactly that word.
 */
const isOn = (key: Setting) => compare(read(key), 'EQ', '开')

/**
 * Top and height of each card. The gaps are 8: name ends at 152 + 56 = 208 and modes starts at
 * 216. The keys also become widget ids, and paint goes through them, so a new card follows the
 * dark mode without further work.
 */
const cards = {
  name: [152, 56],
  modes: [216, 112],
  size: [336, 148],
  colour: [492, 56],
} as const

/**
 * Shared by the layout and by paint, so the two can't drift apart. The name head is taken by the
 * coloured card at the top, which is not in cards because it takes the chosen colour instead of
 * the day or night one.
 */
const cardId = (name: string) => `IMAGE_WIDGET_${name}`
/**
 * Besides the keys of labels, paint passes 'sample', which gives TEXT_WIDGET_sample, so no label
 * may have that key.
 */
const labelId = (name: string) => `TEXT_WIDGET_${name}`
/**
 * The index is the place in COLOURS, from 0. Button, tick and press handler all derive the id from
 * it, so they stay together when the list changes.
 */
const colourId = (index: number) => `NEW_BUTTON_WIDGET_colour${index}`

/**
 * Text and top of each label; left edge and size are the same for all. The top has to lie within
 * the matching card: reminder at 280 is 40 high and ends at 320, inside modes, which ends at 328.
 */
const labels = {
  name: ['昵称', 160],
  dark: ['深色模式', 224],
  reminder: ['喝水提醒', 280],
  size: ['字号', 344],
  colour: ['颜色', 500],
} as const

const inputId = 'INPUT_WIDGET_name'
const darkId = 'SWITCH_WIDGET_dark'
const reminderId = 'SWITCH_WIDGET_reminder'
const sizeId = 'SLIDER_WIDGET_size'

/** Everything that is light by day and dark by night. */
const paint = (background: string, cardColour: string, ink: string) => [
  statement(
    'new_screen_set_background_color',
    'setScreenBackgroundColor',
    'SCREEN_settings',
    background,
  ),
  ...Object.keys(cards).map((name) =>
    statement('image_set_color', 'setImageWidgetBackgroundColor', cardId(name), cardColour),
  ),
  ...[...Object.keys(labels), 'sample'].map((name) =>
    statement('text_set_color', 'setTextWidgetFontColor', labelId(name), ink),
  ),
  statement('widget_set', 'setProperty', inputId, 'valueColor', ink),
]

/**
 * Every change takes the same path: write to the document, then call 显示设置, which draws from what
 * is stored. 读取设置 first copies the stored values into the controls, so it runs on opening and
 * after a reset, when the controls are out of step; while typing or sliding, the control already
 * holds the value. Swatches stand 46 apart from 152, so the fourth is at 152 + 3 * 46 = 290 and
 * ends at 326, inside its card.
 */
const screen = {
  id: 'SCREEN_settings',
  title: '设置',
  backgroundColor: '#EFF2F7FF',
  widgets: [
    card('IMAGE_WIDGET_head', {
      title: '名片',
      at: [16, 20],
      size: [328, 120],
      backgroundColor: DEFAULTS.颜色,
      borderRadius: 20,
    }),
    text('TEXT_WIDGET_greeting', {
      title: '问候',
      at: [34, 36],
      size: [292, 50],
      color: '#FFFFFFFF',
      fontSize: 26,
    }),
    text('TEXT_WIDGET_plan', {
      title: '提醒',
      at: [34, 84],
      size: [292, 40],
      color: '#FFFFFFD9',
      fontSize: 15,
    }),
    ...Object.entries(cards).map(([name, [y, height]]) =>
      card(cardId(name), { title: '卡片', at: [16, y], size: [328, height] }),
    ),
    ...Object.entries(labels).map(([name, [title, y]]) =>
      text(labelId(name), { title, at: [26, y], size: [120, 40], content: title, color: INK }),
    ),
    textInput(inputId, {
      title: '昵称',
      at: [150, 160],
      size: [178, 40],
      placeholder: '怎么称呼你？',
      fontSize: 16,
      textAlign: 'right',
      templateMode: 'OUTLINED_FLAT',
      backgroundColor: CONTROL,
    }),
    toggle(darkId, { title: '深色模式', at: [282, 231], size: [46, 26], color: CONTROL }),
    toggle(reminderId, { title: '喝水提醒', at: [282, 287], size: [46, 26], color: CONTROL }),
    text('TEXT_WIDGET_number', {
      title: '字号数值',
      at: [254, 344],
      size: [80, 40],
      color: FAINT,
      textAlign: 'right',
    }),
    slider(sizeId, {
      title: '字号',
      at: [32, 393],
      size: [296, 20],
      value: DEFAULTS.字号,
      minValue: 12,
      maxValue: 30,
      color: CONTROL,
    }),
    text('TEXT_WIDGET_sample', {
      title: '试一试',
      at: [26, 424],
      size: [308, 54],
      content: '春眠不觉晓',
      color: INK,
      textAlign: 'center',
    }),
    ...COLOURS.map((colour, index) =>
      button(colourId(index), {
        title: `颜色${index + 1}`,
        at: [152 + index * 46, 502],
        size: [36, 36],
        textVisible: false,
        iconVisible: false,
        iconId: 'ICON_tick',
        iconColor: '#FFFFFFFF',
        templateMode: 'CIRCLE_FILL',
        backgroundColor: colour,
      }),
    ),
    button('NEW_BUTTON_WIDGET_reset', {
      title: '恢复默认',
      at: [110, 572],
      size: [140, 44],
      text: '恢复默认',
      textColor: FAINT,
      maxFontSize: 16,
      backgroundColor: '#00000000',
    }),
  ],
  invisibleWidgets: [localDocument(DOCUMENT, '我的设置', DEFAULTS)],
  procedures: [
    procedure(
      '读取设置',
      statement('input_set_value', 'setInputWidgetValue', inputId, read('昵称')),
      statement('switch_set_state', 'setSwitchWidgetState', darkId, isOn('深色')),
      statement('switch_set_state', 'setSwitchWidgetState', reminderId, isOn('提醒')),
      statement('slider_set_value', 'setSliderWidgetValue', sizeId, read('字号')),
      callProcedure('显示设置'),
    ),
    procedure(
      '显示设置',
      setText('TEXT_WIDGET_greeting', join('你好，', read('昵称'))),
      when(
        isOn('提醒'),
        [setText('TEXT_WIDGET_plan', '每两小时提醒你喝水')],
        [setText('TEXT_WIDGET_plan', '提醒已关闭，记得喝水')],
      ),
      when(
        isOn('深色'),
        paint('#141A26FF', '#232C3DFF', '#E4EAF5FF'),
        paint('#EFF2F7FF', '#FFFFFFFF', INK),
      ),
      setText('TEXT_WIDGET_number', read('字号')),
      statement('text_set_font_size', 'setTextWidgetFontSize', 'TEXT_WIDGET_sample', read('字号')),
      statement(
        'image_set_color',
        'setImageWidgetBackgroundColor',
        'IMAGE_WIDGET_head',
        read('颜色'),
      ),
      ...COLOURS.map((colour, index) =>
        statement(
          'widget_set',
          'setProperty',
          colourId(index),
          'iconVisible',
          compare(read('颜色'), 'EQ', colour),
        ),
      ),
    ),
    procedureWith('选择颜色', ['颜色'], keep('颜色', parameter('颜色')), callProcedure('显示设置')),
  ],
  events: [
    whenScreenOpens(callProcedure('读取设置')),
    whenTyped(
      inputId,
      keep('昵称', value('input_get_value', 'getInputWidgetValue', inputId)),
      callProcedure('显示设置'),
    ),
    ...(
      [
        [darkId, '深色'],
        [reminderId, '提醒'],
      ] as const
    ).map(([id, key]) =>
      whenSwitched(id, (state) => [
        when(state, [keep(key, '开')], [keep(key, '关')]),
        callProcedure('显示设置'),
      ]),
    ),
    whenSlid(sizeId, (size) => [keep('字号', size), callProcedure('显示设置')]),
    ...COLOURS.map((colour, index) =>
      whenWidget(
        'NEW_BUTTON_WIDGET',
        'onButtonPressPress',
        colourId(index),
        callProcedure('选择颜色', colour),
      ),
    ),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_reset',
      ...Object.entries(DEFAULTS).map(([key, byDefault]) => keep(key as Setting, byDefault)),
      callProcedure('读取设置'),
    ),
  ],
}

/**
 * The key ICON_tick is what the swatches name as their iconId; renaming one means renaming the
 * other.
 */
export const settings = packWork({
  id: WORK,
  screens: [screen],
  icons: {
    ICON_tick:
      '<svg xmlns="http://www.w3.org/2000/svg" viewBox="172 142 690 690"><path d="M407 742a48 48 0 0 1-34-14L188 543a48 48 0 1 1 68-68l151 151 361-361a48 48 0 1 1 68 68L441 728a48 48 0 0 1-34 14z"/></svg>',
  },
})
