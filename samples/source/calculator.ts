// A calculator that is right to the last digit, with a tape of the last sums.
import {
  append,
  calculate,
  callProcedure,
  compare,
  contains,
  convert,
  either,
  giveBack,
  itemOf,
  join,
  lengthOf,
  lengthOfList,
  parameter,
  procedure,
  procedureWith,
  property,
  removeItem,
  resultOf,
  round,
  setText,
  setVariable,
  slice,
  statement,
  variable,
  when,
  whenAnyWidget,
  type Block,
} from './blocks.ts'
import { button, text } from './widgets.ts'
import { packWork } from './work.ts'

const INK = '#20304AFF'
const BLUE = '#3D6FD9FF'

/**
 * A key's label is also its command: the press event hands the button's text to 按下, which compares
 * it with these constants and signs. Changing a label in one place only would leave the key
 * without effect.
 */
const CLEAR = '清空'
const BACK = '退格'
/**
 * Stands in the variable for the left number as the result of a failed division. 按下 turns it back
 * into 0 at the next key, and 选择运算 drops the operator when it meets it. With six characters it is
 * short enough to pass through 写出 without being rounded.
 */
const NOT_BY_ZERO = '不能除以 0'

/**
 * Row and column decide a key's id and place. The empty entry makes no button; it leaves room for
 * the 0, which is two keys wide.
 */
const KEYS = [
  [CLEAR, BACK, '%', '÷'],
  ['7', '8', '9', '×'],
  ['4', '5', '6', '−'],
  ['1', '2', '3', '+'],
  ['0', '', '.', '='],
]

/**
 * Four keys and three gaps make 4 × 76 + 3 × 8 = 328, the width of the three texts above them.
 */
const KEY_WIDTH = 76
const KEY_HEIGHT = 70
const GAP = 8

/**
 * The result is spread last into the button's settings, so the 18 given here replaces the usual
 * font size of 28. The word keys and % take that smaller size.
 */
function keyLook(key: string) {
  if (key === '=') return { backgroundColor: BLUE, textColor: '#FFFFFFFF' }
  if (['÷', '×', '−', '+'].includes(key)) return { backgroundColor: '#DCE7FBFF', textColor: BLUE }
  if ([CLEAR, BACK, '%'].includes(key)) {
    return { backgroundColor: '#E3E8F0FF', textColor: '#5A6980FF', maxFontSize: 18 }
  }
  return { backgroundColor: '#FFFFFFFF', textColor: INK }
}

/**
 * The 8 sits in row 1, column 1, so its id ends in 11 and its corner is at 16 + 84 = 100 and 240 +
 * 78 = 318. The 0 is 2 × 76 + 8 = 160 wide.
 */
const keys = KEYS.flatMap((row, y) =>
  row.flatMap((key, x) =>
    key
      ? button(`NEW_BUTTON_WIDGET_${y}${x}`, {
          title: key,
          text: key,
          at: [16 + x * (KEY_WIDTH + GAP), 240 + y * (KEY_HEIGHT + GAP)],
          size: [key === '0' ? 2 * KEY_WIDTH + GAP : KEY_WIDTH, KEY_HEIGHT],
          maxFontSize: 28,
          ...keyLook(key),
        })
      : [],
  ),
)

/** What is being typed; the empty text when a sum has just ended or an operator was chosen. */
const typed = variable('VARIABLE_typed')
/** The number before the operator, or the result. */
const left = variable('VARIABLE_left')
/**
 * Empty while no operator is waiting. 计算 then matches no sign and gives back its right-hand
 * number, which is how a number typed on its own becomes the left one.
 */
const operator = variable('VARIABLE_operator')

/**
 * What is typed is held as text, since its length is measured, characters are cut off and digits
 * are joined on. The % key puts numbers in while it calculates and therefore converts to text at
 * the end. For 200 − 15 % it goes from 15 to 0.15, then 200 × 0.15 = 30, and = later gives 170.
 */
const setTyped = (to: Block | string) => setVariable('VARIABLE_typed', to)
const setLeft = (to: Block | number) => setVariable('VARIABLE_left', to)
const choose = (to: Block | string) => setVariable('VARIABLE_operator', to)
const isKey = (key: string) => compare(parameter('键'), 'EQ', key)
/**
 * Tells an empty entry from a typed 0, which counts as a number. Without typing, choosing an
 * operator just replaces the waiting one, and = adds nothing to the tape.
 */
const isTyping = compare(typed, 'NEQ', '')
const hasOperator = compare(operator, 'NEQ', '')

/**
 * 显示 starts from 48 and goes down to 28 for more than 11 characters and to 22 for more than 19.
 * The larger limit must be tested last, because a long text passes both tests.
 */
const setFontSize = (size: number) =>
  statement('text_set_font_size', 'setTextWidgetFontSize', 'TEXT_WIDGET_number', size)

/**
 * Each press goes through 按下, which sends digits and the point to 输入, signs to 选择运算 and the rest
 * to 按下功能键, then redraws with 显示. Sums run strictly from left to right: 2 + 3 × 4 = first makes 5,
 * then 20. 等于 must write its tape line before calling 算出结果, which overwrites the left number and
 * empties the typed one. 输入 drops a lone 0 before adding a digit, so 0 and 5 give 5, and takes no
 * digit once 15 characters are there.
 */
const screen = {
  id: 'SCREEN_calculator',
  title: '计算器',
  backgroundColor: '#EEF2F8FF',
  widgets: [
    text('TEXT_WIDGET_tape', {
      title: '纸带',
      at: [16, 20],
      size: [328, 84],
      content: '算过的都会记在这里',
      color: '#8A97ABFF',
      fontSize: 15,
      textAlign: 'right',
      justifyContent: 'flex-end',
    }),
    text('TEXT_WIDGET_sum', {
      title: '算式',
      at: [16, 108],
      size: [328, 40],
      color: BLUE,
      fontSize: 18,
      textAlign: 'right',
      justifyContent: 'flex-end',
    }),
    text('TEXT_WIDGET_number', {
      title: '数字',
      at: [16, 146],
      size: [328, 76],
      content: '0',
      color: INK,
      fontSize: 48,
      textAlign: 'right',
    }),
    ...keys,
  ],
  procedures: [
    procedureWith(
      '按下',
      ['键'],
      when(compare(left, 'EQ', NOT_BY_ZERO), [setLeft(0)]),
      when(
        contains('0123456789.', parameter('键')),
        [callProcedure('输入', parameter('键'))],
        [
          when(
            contains('+−×÷', parameter('键')),
            [callProcedure('选择运算', parameter('键'))],
            [callProcedure('按下功能键', parameter('键'))],
          ),
        ],
      ),
      callProcedure('显示'),
    ),
    procedureWith(
      '输入',
      ['键'],
      when(
        isKey('.'),
        [
          when(compare(typed, 'EQ', ''), [setTyped('0')]),
          when(compare(contains(typed, '.'), 'EQ', false), [setTyped(join(typed, '.'))]),
        ],
        [
          when(compare(typed, 'EQ', '0'), [setTyped('')]),
          when(compare(lengthOf(typed), 'LT', 15), [setTyped(join(typed, parameter('键')))]),
        ],
      ),
    ),
    procedureWith(
      '选择运算',
      ['符号'],
      when(isTyping, [callProcedure('算出结果')]),
      when(compare(left, 'EQ', NOT_BY_ZERO), [choose('')], [choose(parameter('符号'))]),
    ),
    procedureWith(
      '按下功能键',
      ['键'],
      when(isKey('='), [callProcedure('等于')]),
      when(isKey('%'), [
        when(
          isTyping,
          [
            setTyped(calculate(convert(typed, 'number'), 'DIVIDE', 100)),
            // 200 − 15 % is 170, as at the till.
            when(either(compare(operator, 'EQ', '+'), compare(operator, 'EQ', '−')), [
              setTyped(resultOf('写出', calculate(left, 'MULTIPLY', typed))),
            ]),
            setTyped(convert(typed, 'string')),
          ],
          [when(compare(operator, 'EQ', ''), [setLeft(calculate(left, 'DIVIDE', 100))])],
        ),
      ]),
      when(isKey(BACK), [
        when(
          compare(lengthOf(typed), 'GT', 1),
          [setTyped(slice(typed, 1, calculate(lengthOf(typed), 'MINUS', 1)))],
          [setTyped('')],
        ),
      ]),
      when(isKey(CLEAR), [setTyped(''), choose(''), setLeft(0)]),
    ),
    procedure(
      '等于',
      when(isTyping, [
        when(
          hasOperator,
          [
            setVariable(
              'VARIABLE_line',
              join(resultOf('写出', left), ' ', operator, ' ', typed, ' = '),
            ),
            callProcedure('算出结果'),
            append('ARRAY_tape', join(variable('VARIABLE_line'), resultOf('写出', left))),
            when(compare(lengthOfList('ARRAY_tape'), 'GT', 3), [removeItem('ARRAY_tape', 1)]),
            setText(
              'TEXT_WIDGET_tape',
              join(
                itemOf('ARRAY_tape', 1),
                '\n',
                itemOf('ARRAY_tape', 2),
                '\n',
                itemOf('ARRAY_tape', 3),
              ),
            ),
          ],
          [callProcedure('算出结果')],
        ),
      ]),
      choose(''),
    ),
    procedure(
      '算出结果',
      setLeft(resultOf('计算', left, operator, convert(typed, 'number'))),
      setTyped(''),
    ),
    procedureWith(
      '计算',
      ['左', '符号', '右'],
      ...(
        [
          ['+', 'ADD'],
          ['−', 'MINUS'],
          ['×', 'MULTIPLY'],
        ] as const
      ).map(([sign, name]) =>
        when(compare(parameter('符号'), 'EQ', sign), [
          giveBack(calculate(parameter('左'), name, parameter('右'))),
        ]),
      ),
      when(compare(parameter('符号'), 'EQ', '÷'), [
        when(compare(parameter('右'), 'EQ', 0), [giveBack(NOT_BY_ZERO)]),
        giveBack(calculate(parameter('左'), 'DIVIDE', parameter('右'))),
      ]),
      giveBack(parameter('右')),
    ),
    // No more digits than are certain: the others stay, for what is calculated next.
    procedureWith(
      '写出',
      ['数'],
      when(compare(lengthOf(parameter('数')), 'LT', 17), [giveBack(parameter('数'))]),
      setVariable(
        'VARIABLE_scale',
        calculate(10, 'POWER', calculate(14, 'MINUS', lengthOf(round('FLOOR', parameter('数'))))),
      ),
      when(compare(variable('VARIABLE_scale'), 'LT', 1), [setVariable('VARIABLE_scale', 1)]),
      giveBack(
        calculate(
          round('ROUND', calculate(parameter('数'), 'MULTIPLY', variable('VARIABLE_scale'))),
          'DIVIDE',
          variable('VARIABLE_scale'),
        ),
      ),
    ),
    procedure(
      '显示',
      when(
        hasOperator,
        [setText('TEXT_WIDGET_sum', join(resultOf('写出', left), ' ', operator))],
        [setText('TEXT_WIDGET_sum', '')],
      ),
      setVariable('VARIABLE_shown', resultOf('写出', left)),
      when(isTyping, [setVariable('VARIABLE_shown', typed)]),
      setFontSize(48),
      when(compare(lengthOf(variable('VARIABLE_shown')), 'GT', 11), [setFontSize(28)]),
      when(compare(lengthOf(variable('VARIABLE_shown')), 'GT', 19), [setFontSize(22)]),
      setText('TEXT_WIDGET_number', variable('VARIABLE_shown')),
    ),
  ],
  events: [
    whenAnyWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', (widget) => [
      callProcedure('按下', property(widget, 'text')),
    ]),
  ],
}

/**
 * The line, shown and scale variables are scratch space, written before each use. Scale serves 写出,
 * which leaves anything under 17 characters alone and cuts longer numbers to about 14 digits: for
 * 100 ÷ 3 the whole part 33 has two, so scale is 10 to the power 12 and twelve decimals stay. A
 * scale below 1 is raised to 1, so a very long whole part is rounded to a whole number and no
 * further.
 */
export const calculator = packWork({
  id: '1007',
  screens: [screen],
  variables: {
    VARIABLE_typed: '',
    VARIABLE_left: 0,
    VARIABLE_operator: '',
    VARIABLE_line: '',
    VARIABLE_shown: '',
    VARIABLE_scale: 1,
    ARRAY_tape: [],
  },
})
