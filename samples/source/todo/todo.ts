// A list of small deeds. Each one that is done lets a plant grow, and the last one makes it flower.
import {
  append,
  callProcedure,
  compare,
  either,
  hide,
  increase,
  itemOf,
  join,
  lengthOf,
  lengthOfList,
  procedure,
  removeAllItems,
  removeItem,
  replaceItem,
  restartTimer,
  secondsSince,
  setPicture,
  setText,
  setVariable,
  show,
  startTimer,
  statement,
  store,
  stored,
  value,
  variable,
  when,
  whenPressed,
  whenScreenOpens,
  whenSwitched,
  whenTyped,
  type Block,
  type Input,
} from '../blocks.ts'
import { card, iconButton, localDocument, picture, text, textInput, toggle } from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures } from './pictures.ts'

/**
 * Goes into packWork as the work's id and into each store and stored block, so that the program
 * reads and writes the document of this same work. DOCUMENT names that document in the same calls.
 */
const WORK = '1008'
const DOCUMENT = 'NEW_LOCAL_STORAGE_WIDGET_deeds'

const INK = '#33503FFF'
const QUIET = '#7F9888FF'
const GREEN = '#4E9E63FF'

/**
 * DEEDS and DONE run side by side: item 2 of DONE tells whether item 2 of DEEDS is done. So the
 * two are emptied, appended to and shortened in pairs. A step that changed the length of one alone
 * would move the ticks to other deeds.
 */
const DEEDS = 'ARRAY_小事'
/** For each deed 1 when it is done, else 0. */
const DONE = 'ARRAY_做完'
/**
 * Never stored, but counted anew: 画出来 sets it to 0 and each drawn row that is done adds 1. The
 * progress line and the plant read it after the rows, so they have to come later in that
 * procedure.
 */
const DONE_COUNT = 'VARIABLE_做完几件'

/**
 * The timer behind isCalm. An accepted removal starts it over, so a tap 0.3 seconds later finds it
 * neither at 0 or below nor above 0.5, and is ignored; a tap after 0.6 seconds counts.
 */
const REMOVAL = '删掉'
/** A timer is at 0 before its start, and below when the phone's clock was set back. */
const isCalm = either(
  compare(secondsSince(REMOVAL), 'LTE', 0),
  compare(secondsSince(REMOVAL), 'GT', 0.5),
)

/**
 * Rows, storage keys and events are made once for each of these places, and nothing creates a row
 * while the program runs. So the length is also the limit at which adding is refused. A seventh
 * place would put its row at y = 594 and add two more fields to the document.
 */
const POSITIONS = [1, 2, 3, 4, 5, 6]

/** What the list holds when the app starts for the first time. */
const firstDeeds: [deed: string, isDone: 0 | 1][] = [
  ['给阳台的花浇水', 1],
  ['把书还给图书馆', 0],
  ['给外婆打个电话', 0],
]

const inputId = 'INPUT_WIDGET_deed'
/**
 * The widgets of a row and the blocks that address them meet through these names alone. A card is
 * an image widget, hence the first prefix.
 */
const rowId = (position: number) => `IMAGE_WIDGET_row${position}`
const switchId = (position: number) => `SWITCH_WIDGET_row${position}`
const textId = (position: number) => `TEXT_WIDGET_row${position}`
const removeId = (position: number) => `BUTTON_WIDGET_row${position}`
/**
 * Lets drawRow show or hide a row as a whole. A widget that joins the row needs its id function
 * here too, or it would stay in sight where there is no deed.
 */
const rowParts = [rowId, switchId, textId, removeId]

/**
 * Each row is 50 high and begins 58 below the one before, which leaves a gap of 8: row 1 is at y =
 * 246, row 2 at 304, and row 6 at 536, ending at 586. The switch and the remove button are moved
 * down by 12 and 9 to sit in the middle of the card.
 */
const row = (position: number) => {
  const y = 246 + (position - 1) * 58
  return [
    card(rowId(position), { title: '卡片', at: [16, y], size: [328, 50], borderRadius: 16 }),
    toggle(switchId(position), {
      title: '做完',
      at: [28, y + 12],
      size: [46, 26],
      color: GREEN,
    }),
    text(textId(position), { title: '小事', at: [82, y], size: [212, 50], color: INK }),
    iconButton(removeId(position), {
      title: '删掉',
      at: [302, y + 9],
      size: [32, 32],
      sizeType: 'TINY',
      mode: 'OUTLINED_ICON',
      color: '#C9D6CDFF',
      iconId: 'ICON_remove',
    }),
  ]
}

/**
 * Gives a block that is worked out when the program runs, not a boolean of TypeScript. It
 * therefore belongs inside when or compare, and not in an if or a ternary here.
 */
const isDone = (position: number) => compare(itemOf(DONE, position), 'EQ', 1)

const setColour = (id: string, colour: string) =>
  statement('text_set_color', 'setTextWidgetFontColor', id, colour)

/**
 * This, too, sets off the event of the switch. That is why the handler first compares the new
 * state with DONE, and does nothing when drawing has only brought the switch in line with the
 * list.
 */
const setSwitch = (id: string, state: boolean) =>
  statement('switch_set_state', 'setSwitchWidgetState', id, state)

/**
 * Shows one place of the list, or hides its four widgets when the list is shorter. Colour and
 * switch are set in both cases, as a row may have shown another deed before. DONE_COUNT must be 0
 * before the first row: with three deeds, the first of them done, row 1 raises it to 1, rows 2 and
 * 3 leave it, and rows 4 to 6 vanish.
 */
const drawRow = (position: number): Block =>
  when(
    compare(lengthOfList(DEEDS), 'GTE', position),
    [
      setText(textId(position), itemOf(DEEDS, position)),
      when(
        isDone(position),
        [
          increase(DONE_COUNT),
          setColour(textId(position), QUIET),
          setSwitch(switchId(position), true),
        ],
        [setColour(textId(position), INK), setSwitch(switchId(position), false)],
      ),
      ...rowParts.map((idOf) => show(idOf(position))),
    ],
    rowParts.map((idOf) => hide(idOf(position))),
  )

/**
 * Place 2 has the keys 第2件 and 第2件做完. The first fields of the document, the reading and the
 * keeping all use these two functions; with other wording the program would no longer find what a
 * phone has already kept.
 */
const deedKey = (position: number) => `第${position}件`
const doneKey = (position: number) => `第${position}件做完`

/**
 * Writes a place of the lists back to the document. Places behind the end are written as well:
 * when deed 2 of 3 is removed, the third moves to key 2 and key 3 is cleared, or else the next
 * reading would bring it back. The done mark of a cleared place may stay, since it is read only
 * together with a deed.
 */
const keepRow = (position: number): Block =>
  when(
    compare(lengthOfList(DEEDS), 'GTE', position),
    [
      store(WORK, DOCUMENT, deedKey(position), itemOf(DEEDS, position)),
      store(WORK, DOCUMENT, doneKey(position), itemOf(DONE, position)),
    ],
    [store(WORK, DOCUMENT, deedKey(position), '')],
  )

const read = (key: string) => stored(WORK, DOCUMENT, key)

/**
 * Reads the input at the moment when the block runs, so its place among the steps matters.
 */
const written = value('input_get_value', 'getInputWidgetValue', inputId)

const complain = (words: Input) =>
  statement('input_set_error', 'setInputWidgetErrorMessage', inputId, words)

/**
 * Run when someone types, so a complaint stays until the words are being changed.
 */
const calmDown = statement('input_clear_error', 'unsetInputWidgetErrorMessage', inputId)

/**
 * The deed is appended before the input is emptied, because written looks at the input itself. The
 * 0 in DONE keeps both lists equally long. The button runs this after 读出来 and the check for a free
 * place, so that six deeds are never exceeded and 记下来 has a key for each.
 */
const add = [
  append(DEEDS, written),
  append(DONE, 0),
  statement('input_set_value', 'setInputWidgetValue', inputId, ''),
  callProcedure('记下来'),
]

/** Nothing changes when another tab has put a different deed there: the row shows that one first. */
const changeRow = (position: number, ...change: Block[]) => [
  when(
    compare(itemOf(DEEDS, position), 'EQ', read(deedKey(position))),
    [callProcedure('读出来'), ...change, callProcedure('记下来')],
    [callProcedure('读出来')],
  ),
  callProcedure('画出来'),
]

/**
 * The document is the lasting copy and the two lists are the working one: 读出来 fills the lists from
 * it, 画出来 shows them, and 记下来 writes them back. A handler that changes something reads first,
 * changes, keeps and then draws. For the plant, the last fitting block wins: with 2 of 3 deeds
 * done, stages 0, 1 and 2 each set their picture and 花盆2.svg remains, while 3 of 3 ends with
 * 花盆4.svg.
 */
const screen = {
  id: 'SCREEN_todo',
  title: '今天的小事',
  backgroundColor: '#DFEED6FF',
  widgets: [
    text('TEXT_WIDGET_title', {
      title: '标题',
      at: [18, 40],
      size: [200, 48],
      content: '今天的小事',
      color: INK,
      fontSize: 30,
    }),
    text('TEXT_WIDGET_progress', {
      title: '进度',
      at: [18, 88],
      size: [190, 40],
      color: QUIET,
      fontSize: 15,
    }),
    picture('IMAGE_WIDGET_plant', {
      title: '花盆',
      at: [222, 6],
      size: [116, 152],
      fileId: '花盆0.svg',
    }),
    {
      ...textInput(inputId, {
        title: '新的小事',
        at: [16, 162],
        size: [272, 44],
        placeholder: '还想做什么？',
        fontSize: 16,
        valueColor: INK,
        placeholderColor: QUIET,
        templateMode: 'CONTAINED_ROUND',
        backgroundColor: GREEN,
      }),
      animationRecord: { defaultMode: { error: 'defaultContainedError' } },
    },
    iconButton('BUTTON_WIDGET_add', {
      title: '添上',
      at: [302, 164],
      size: [40, 40],
      sizeType: 'SMALL',
      color: GREEN,
      iconId: 'ICON_add',
    }),
    ...POSITIONS.flatMap(row),
  ],
  invisibleWidgets: [
    localDocument(
      DOCUMENT,
      '小事',
      Object.fromEntries(
        POSITIONS.flatMap((position) => {
          // Places 1 to 3 get the deeds above, places 4 to 6 the blank pair. So the document has
          // both keys of each place from the start, twelve fields in all. A first deed beyond the
          // sixth would not get in.
          const [deed, done] = firstDeeds[position - 1] ?? ['', 0]
          return [
            [deedKey(position), deed],
            [doneKey(position), done],
          ]
        }),
      ),
    ),
  ],
  procedures: [
    // Before each change, too: another tab may have changed the list.
    procedure(
      '读出来',
      removeAllItems(DEEDS),
      removeAllItems(DONE),
      ...POSITIONS.map((position) =>
        when(compare(read(deedKey(position)), 'NEQ', ''), [
          append(DEEDS, read(deedKey(position))),
          append(DONE, read(doneKey(position))),
        ]),
      ),
    ),
    procedure(
      '画出来',
      setVariable(DONE_COUNT, 0),
      ...POSITIONS.map(drawRow),
      setText(
        'TEXT_WIDGET_progress',
        join('做完 ', variable(DONE_COUNT), ' / ', lengthOfList(DEEDS), ' 件'),
      ),
      ...[0, 1, 2, 3].map((stage) =>
        when(compare(variable(DONE_COUNT), 'GTE', stage), [
          setPicture('IMAGE_WIDGET_plant', `花盆${stage}.svg`),
        ]),
      ),
      when(compare(variable(DONE_COUNT), 'EQ', lengthOfList(DEEDS)), [
        when(compare(variable(DONE_COUNT), 'GT', 0), [
          setPicture('IMAGE_WIDGET_plant', '花盆4.svg'),
          setText('TEXT_WIDGET_progress', '都做完了，花也开了'),
        ]),
      ]),
    ),
    procedure('记下来', ...POSITIONS.map(keepRow)),
  ],
  events: [
    whenScreenOpens(callProcedure('读出来'), callProcedure('画出来')),
    whenPressed(
      'BUTTON_WIDGET_add',
      when(
        compare(lengthOf(written), 'EQ', 0),
        [complain('先写一件小事')],
        [
          callProcedure('读出来'),
          when(
            compare(lengthOfList(DEEDS), 'GTE', POSITIONS.length),
            [complain('先删掉几件，再添新的')],
            add,
          ),
          callProcedure('画出来'),
        ],
      ),
    ),
    whenTyped(inputId, calmDown),
    ...POSITIONS.flatMap((position) => [
      whenSwitched(switchId(position), (state) => [
        // The program sets switches, too.
        when(
          compare(isDone(position), 'NEQ', state),
          changeRow(
            position,
            when(state, [replaceItem(DONE, position, 1)], [replaceItem(DONE, position, 0)]),
          ),
        ),
      ]),
      whenPressed(
        removeId(position),
        // The second tap of a hasty finger would meet the deed that has moved up.
        when(isCalm, [
          startTimer(REMOVAL),
          restartTimer(REMOVAL),
          ...changeRow(position, removeItem(DEEDS, position), removeItem(DONE, position)),
        ]),
      ),
    ]),
  ],
}

/**
 * The lists start empty here, and the first deeds are in the document instead. They reach the
 * screen through the event of its opening, which reads and then draws.
 */
export const todo = packWork({
  id: WORK,
  screens: [screen],
  variables: { [DEEDS]: [], [DONE]: [], [DONE_COUNT]: 0 },
  pictures,
  icons,
})
