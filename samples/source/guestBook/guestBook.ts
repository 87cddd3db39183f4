// The guest book of a cabin in the mountains. It lies in the cloud: whoever has it open sees what others
// write into it.
import {
  addRow,
  calculate,
  callProcedure,
  compare,
  decrease,
  either,
  findRows,
  hide,
  increase,
  itemOf,
  join,
  lengthOf,
  lengthOfList,
  list,
  openScreen,
  procedure,
  repeatForever,
  replaceItem,
  round,
  setPicture,
  setProperty,
  setText,
  setVariable,
  setX,
  show,
  statement,
  value,
  variable,
  waitSeconds,
  when,
  whenPressed,
  whenScreenOpens,
  whenTyped,
  whenWidget,
  type Block,
} from '../blocks.ts'
import { button, card, device, iconButton, picture, text, textInput } from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures, STAMPS } from './pictures.ts'

const INK = '#3A3F52FF'
const QUIET = '#A0917CFF'
const SEAL = '#C5432EFF'
const PINE = '#3E7A6BFF'

const BOOK = 'CLOUD_SPACE_TABLE_WIDGET_book'
/** The table's number in the cloud, and its columns: name, words, stamp and day. */
const BOOK_NUMBER = 8

/**
 * The rows as last read from the cloud, each a list in column order. Paging works on this copy and
 * asks the cloud for nothing.
 */
const ENTRIES = 'ARRAY_留言'
/**
 * The row about to be sent, with four places in the order of the columns.
 */
const ENTRY = 'ARRAY_这一句'
/**
 * Counts from 1, like the positions in the lists.
 */
const PAGE = 'VARIABLE_第几页'
const PAGES = 'VARIABLE_共几页'
/**
 * Holds the bare name; .svg is added where the picture is set, and the cloud stores the name
 * without it.
 */
const STAMP = 'VARIABLE_印章'
/**
 * Becomes 1 when the repeated reading starts and is not set back.
 */
const IS_WATCHED = 'VARIABLE_在看'

/**
 * Both the line numbers and, by its length, the size of a page. Widgets, positions and page count
 * follow from it, but the space on the page does not: each entry takes 122 of height.
 */
const LINES = [1, 2, 3]
/**
 * Checked with GT, so exactly 40 letters are still accepted.
 */
const MOST_LETTERS = 40

const whenButtonPressed = (id: string, ...body: Block[]) =>
  whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', id, ...body)

/**
 * With a number these ids name a line of the book; with an empty text they name the preview on the
 * writing screen, which is therefore built and filled by the same helpers.
 */
const wordsId = (line: number | string) => `TEXT_WIDGET_words${line}`
const nameId = (line: number | string) => `TEXT_WIDGET_name${line}`
const stampId = (line: number | string) => `IMAGE_WIDGET_stamp${line}`

/** Words, a name below them, and a stamp beside both. */
const entry = (line: number | string, y: number) => [
  text(wordsId(line), {
    title: '留言',
    at: [32, y + 6],
    size: [220, 76],
    color: INK,
    fontSize: 16,
    justifyContent: 'flex-start',
  }),
  text(nameId(line), {
    title: '署名',
    at: [32, y + 82],
    size: [220, 30],
    color: QUIET,
    fontSize: 13,
  }),
  picture(stampId(line), { title: '印章', at: [258, y + 24], size: [64, 64], hidden: true }),
]

/**
 * The second id ends in _about, and 读本子 relies on that to hide the book's line when the cloud
 * can't be reached. The offline notice has the same position and takes its place.
 */
const heading = (id: string, content: string, about: string) => [
  text(`TEXT_WIDGET_${id}`, {
    title: '标题',
    at: [20, 22],
    size: [220, 44],
    content,
    color: '#FFF6E6FF',
    fontSize: 26,
  }),
  text(`TEXT_WIDGET_${id}_about`, {
    title: '一句话',
    at: [20, 60],
    size: [220, 30],
    content: about,
    color: '#E4D9E6FF',
    fontSize: 13,
  }),
]

const mainButton = (id: string, content: string, x: number, width: number) =>
  button(id, {
    title: content,
    at: [x, 574],
    size: [width, 48],
    text: content,
    textColor: '#FFFFFFFF',
    maxFontSize: 17,
    templateMode: 'CIRCLE_FILL',
    backgroundColor: SEAL,
  })

const turn = (id: string, title: string, x: number, iconId: string) =>
  iconButton(id, {
    title,
    at: [x, 502],
    size: [40, 40],
    sizeType: 'SMALL',
    mode: 'OUTLINED_ICON',
    color: PINE,
    iconId,
  })

/** Which of all entries stands on this line of the page. */
const positionOf = (line: number) =>
  calculate(calculate(calculate(variable(PAGE), 'MINUS', 1), 'MULTIPLY', LINES.length), 'ADD', line)

const cell = (line: number, column: number) => itemOf(itemOf(ENTRIES, positionOf(line)), column)

/**
 * Rounds up so that a page begun counts as a whole one: 7 entries need 3 pages. It measures the
 * list at the moment it runs, so the new rows must be stored before it is used.
 */
const pagesNeeded = round('CEIL', calculate(lengthOfList(ENTRIES), 'DIVIDE', LINES.length))

/**
 * 读本子 redraws only if the rows differ from the copy. The page is compared with the old page count,
 * so that count must be updated afterwards: on page 3 of 3, a tenth entry makes 4 pages and moves
 * the reader to 4, while a reader on page 2 stays. If rows vanish, a page beyond the end moves
 * back to the last. When reading fails, the old entries stay visible under the notice. The opening
 * event starts the loop of three seconds only once; otherwise each return from writing would add
 * another.
 */
const book = {
  id: 'SCREEN_book',
  title: '留言簿',
  backgroundColor: '#2F4A4CFF',
  backgroundImage: '本子.svg',
  widgets: [
    ...heading('book', '松果小屋', '住过的人，都留了一句话'),
    ...LINES.flatMap((line) => entry(line, 14 + line * 122)),
    turn('BUTTON_WIDGET_back', '往前翻', 90, 'ICON_back'),
    text('TEXT_WIDGET_page', {
      title: '页码',
      at: [130, 503],
      size: [100, 40],
      color: QUIET,
      fontSize: 14,
      textAlign: 'center',
    }),
    turn('BUTTON_WIDGET_next', '往后翻', 230, 'ICON_next'),
    text('TEXT_WIDGET_offline', {
      title: '连不上',
      at: [20, 60],
      size: [240, 30],
      content: '山里信号不好，正在重新连接…',
      color: '#FFE1A8FF',
      fontSize: 13,
      hidden: true,
    }),
    mainButton('NEW_BUTTON_WIDGET_write', '我也写一句', 90, 180),
  ],
  invisibleWidgets: [
    device('CLOUD_SPACE_TABLE_WIDGET', BOOK, { title: '留言簿', cloudTableId: BOOK_NUMBER }),
  ],
  procedures: [
    procedure(
      '读本子',
      findRows(
        BOOK,
        ['留言', 'NEQ', ''],
        (rows) => [
          hide('TEXT_WIDGET_offline'),
          show('TEXT_WIDGET_book_about'),
          when(compare(rows, 'NEQ', list(ENTRIES)), [
            setVariable(ENTRIES, rows),
            // Who reads the last page sees new entries at once.
            when(
              either(
                compare(variable(PAGE), 'EQ', variable(PAGES)),
                compare(variable(PAGE), 'GT', pagesNeeded),
              ),
              [setVariable(PAGE, pagesNeeded)],
            ),
            setVariable(PAGES, pagesNeeded),
            callProcedure('看这一页'),
          ]),
        ],
        hide('TEXT_WIDGET_book_about'),
        show('TEXT_WIDGET_offline'),
      ),
    ),
    procedure(
      '看这一页',
      ...LINES.map((line) =>
        when(
          compare(positionOf(line), 'LTE', lengthOfList(ENTRIES)),
          [
            setText(nameId(line), join('—— ', cell(line, 1), '　', cell(line, 4))),
            setText(wordsId(line), cell(line, 2)),
            setPicture(stampId(line), join(cell(line, 3), '.svg')),
            show(stampId(line)),
          ],
          [setText(nameId(line), ''), setText(wordsId(line), ''), hide(stampId(line))],
        ),
      ),
      setText('TEXT_WIDGET_page', join(variable(PAGE), ' / ', variable(PAGES))),
    ),
  ],
  events: [
    whenScreenOpens(
      callProcedure('读本子'),
      when(compare(variable(IS_WATCHED), 'EQ', 0), [
        setVariable(IS_WATCHED, 1),
        repeatForever(waitSeconds(3), callProcedure('读本子')),
      ]),
    ),
    whenPressed(
      'BUTTON_WIDGET_back',
      when(compare(variable(PAGE), 'GT', 1), [decrease(PAGE), callProcedure('看这一页')]),
    ),
    whenPressed(
      'BUTTON_WIDGET_next',
      when(compare(variable(PAGE), 'LT', variable(PAGES)), [
        increase(PAGE),
        callProcedure('看这一页'),
      ]),
    ),
    whenButtonPressed('NEW_BUTTON_WIDGET_write', openScreen('SCREEN_write')),
  ],
}

const WORDS_INPUT = 'INPUT_WIDGET_words'
const NAME_INPUT = 'INPUT_WIDGET_name'
/**
 * One line serves the empty text, the text that is too long and the failed sending, each replacing
 * the one before.
 */
const HINT = 'TEXT_WIDGET_hint'
const SEND = 'NEW_BUTTON_WIDGET_send'

const typed = (inputId: string) => value('input_get_value', 'getInputWidgetValue', inputId)

const input = (id: string, title: string, y: number, placeholder: string) =>
  textInput(id, {
    title,
    at: [32, y],
    size: [290, 46],
    placeholder,
    fontSize: 16,
    valueColor: INK,
    templateMode: 'OUTLINED_FLAT',
    backgroundColor: PINE,
  })

/**
 * A stamp is 64 wide and the step is 74, which leaves gaps of 10: the first start at 36, 110 and
 * 184. The card behind the chosen one is 72 wide and starts 4 earlier, so it shows evenly on both
 * sides.
 */
const stampX = (index: number) => 36 + index * 74
const stampButton = (index: number) => `NEW_BUTTON_WIDGET_stamp${index + 1}`

/**
 * A text of month and day, without a year. The preview and the stored row both use it, and the
 * book shows it as stored.
 */
const today = join(
  value('date_get_current_date', 'getCurrentMonth'),
  '月',
  value('date_get_current_date', 'getCurrentDate'),
  '日',
)

/**
 * The preview is redrawn at opening, on typing and on choosing a stamp. 写进本子 first fills all four
 * places and then replaces an empty name; the other way round the empty name would overwrite the
 * substitute. After success the words are cleared, the name stays, and the page is set to the last
 * known one, so that the next reading moves on to the new entry. After a failure the inputs are
 * untouched. The button is enabled again after either result.
 */
const write = {
  id: 'SCREEN_write',
  title: '写一句',
  backgroundColor: '#2F4A4CFF',
  backgroundImage: '信纸.svg',
  widgets: [
    ...heading('write', '写一句', '留给后来的人'),
    ...entry('', 144),
    input(WORDS_INPUT, '留言', 270, '在山里，想说点什么？'),
    input(NAME_INPUT, '署名', 328, '怎么称呼你？'),
    card('IMAGE_WIDGET_chosen', {
      title: '选中的印章',
      at: [stampX(0) - 4, 396],
      size: [72, 72],
      backgroundColor: '#F8E3D6FF',
      borderRadius: 18,
    }),
    ...STAMPS.map((name, index) =>
      button(stampButton(index), {
        title: name,
        at: [stampX(index), 400],
        size: [64, 64],
        textVisible: false,
        backgroundMode: 'IMAGE',
        backgroundImage: `${name}.svg`,
      }),
    ),
    text(HINT, {
      title: '提示',
      at: [32, 484],
      size: [290, 44],
      color: SEAL,
      fontSize: 14,
      textAlign: 'center',
    }),
    iconButton('BUTTON_WIDGET_cancel', {
      title: '不写了',
      at: [28, 578],
      size: [40, 40],
      sizeType: 'SMALL',
      color: PINE,
      iconId: 'ICON_back',
    }),
    mainButton(SEND, '写进本子', 90, 180),
  ],
  procedures: [
    procedure(
      '照着写',
      setText(wordsId(''), typed(WORDS_INPUT)),
      setText(nameId(''), join('—— ', typed(NAME_INPUT), '　', today)),
      setPicture(stampId(''), join(variable(STAMP), '.svg')),
      show(stampId('')),
    ),
    procedure(
      '写进本子',
      ...[typed(NAME_INPUT), typed(WORDS_INPUT), variable(STAMP), today].map((part, index) =>
        replaceItem(ENTRY, index + 1, part),
      ),
      when(compare(lengthOf(typed(NAME_INPUT)), 'EQ', 0), [replaceItem(ENTRY, 1, '路过的人')]),
      // A second press would write it twice.
      setProperty(SEND, 'disabled', true),
      addRow(
        BOOK,
        list(ENTRY),
        [
          setText(HINT, ''),
          statement('input_set_value', 'setInputWidgetValue', WORDS_INPUT, ''),
          setVariable(PAGE, variable(PAGES)),
          openScreen('SCREEN_book'),
        ],
        [setText(HINT, '没寄出去。字都还在，过一会儿再试')],
      ),
      setProperty(SEND, 'disabled', false),
    ),
  ],
  events: [
    whenScreenOpens(callProcedure('照着写')),
    ...[WORDS_INPUT, NAME_INPUT].map((id) => whenTyped(id, callProcedure('照着写'))),
    ...STAMPS.map((name, index) =>
      whenButtonPressed(
        stampButton(index),
        setVariable(STAMP, name),
        setX('IMAGE_WIDGET_chosen', stampX(index) - 4),
        callProcedure('照着写'),
      ),
    ),
    whenPressed('BUTTON_WIDGET_cancel', openScreen('SCREEN_book')),
    whenButtonPressed(
      SEND,
      when(
        compare(lengthOf(typed(WORDS_INPUT)), 'EQ', 0),
        [setText(HINT, '先写一句吧')],
        [
          when(
            compare(lengthOf(typed(WORDS_INPUT)), 'GT', MOST_LETTERS),
            [setText(HINT, `这一页写不下了，最多 ${MOST_LETTERS} 个字`)],
            [callProcedure('写进本子')],
          ),
        ],
      ),
    ),
  ],
}

/**
 * 这一句 starts with four places because they are replaced by position, not appended. The first stamp
 * matches the card, which starts behind it. Page and page count are both 1, so the first reading
 * treats the reader as being on the last page and opens the book at its end.
 */
export const guestBook = packWork({
  id: '1015',
  screens: [book, write],
  variables: {
    [ENTRIES]: [],
    [ENTRY]: ['', '', '', ''],
    [PAGE]: 1,
    [PAGES]: 1,
    [STAMP]: STAMPS[0],
    [IS_WATCHED]: 0,
  },
  pictures,
  icons,
})
