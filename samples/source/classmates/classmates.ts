// The address book of a school class, eighteen years later: a table that is searched, added to, changed
// and wiped. The list shows a second table with those who were found.
import {
  appendRow,
  calculate,
  callProcedure,
  cellOf,
  compare,
  contains,
  convert,
  countRows,
  join,
  lengthOf,
  openScreen,
  parameter,
  procedure,
  procedureWith,
  deleteAllRows,
  deleteRow,
  setCell,
  setPicture,
  setText,
  setVariable,
  slice,
  statement,
  value,
  variable,
  when,
  whenPressed,
  whenRowPressed,
  whenScreenOpens,
  whenTyped,
  whenWidget,
  type Block,
  type Input,
} from '../blocks.ts'
import { button, iconButton, listViewer, picture, table, text, textInput } from '../widgets.ts'
import { packWork } from '../work.ts'
import { FACE_COUNT, icons, pictures } from './pictures.ts'

const CLASS = 'TABLE_DATA_WIDGET_classmates'
/**
 * Holds copies of matching rows and is rebuilt at each search, so nothing written here lasts.
 * Edits go to the class table.
 */
const FOUND = 'TABLE_DATA_WIDGET_found'
/**
 * The keys are the column ids used in rows and cell lookups; the values are titles. The search
 * table takes the same columns and adds place.
 */
const COLUMNS = { name: '名字', phone: '电话', memory: '记得', face: '头像' }

/** The row in the table of the one who is looked at; 0 for somebody new. */
const ROW = 'VARIABLE_第几行'
/**
 * Counts from 1 to FACE_COUNT and becomes part of a file name. It is read back from the single
 * character after 脸, so numbers above 9 would not survive saving and opening.
 */
const FACE = 'VARIABLE_哪张脸'
/** All that the table had about the one who is looked at. */
const WHO = 'VARIABLE_是谁'

const CHALK = '#FFFDF2FF'
const BOARD = '#2F6152FF'
const INK = '#33413BFF'
const PAPER = '#F3EEDFFF'
const QUIET = '#8A958DFF'

/**
 * The rows the class table starts with. Several people may share a face, but the file name must
 * keep the form 脸, one digit, .svg, because the second screen takes the digit out of it.
 */
const people = [
  { name: '林小满', phone: '138 0000 0101', memory: '同桌，总借我橡皮，从来不催', face: '脸1.svg' },
  {
    name: '周一鸣',
    phone: '139 0000 0102',
    memory: '数学课代表，作业本永远在他那儿',
    face: '脸2.svg',
  },
  { name: '苏果果', phone: '137 0000 0103', memory: '运动会三千米，笑着跑完', face: '脸3.svg' },
  {
    name: '陈大勇',
    phone: '136 0000 0104',
    memory: '值日总是最后一个走，顺手关灯',
    face: '脸4.svg',
  },
  { name: '顾知秋', phone: '135 0000 0105', memory: '黑板报的字，都是她写的', face: '脸5.svg' },
  { name: '何晓晓', phone: '133 0000 0106', memory: '带来一只仓鼠，全班养到毕业', face: '脸6.svg' },
  { name: '江远', phone: '132 0000 0107', memory: '放学一起骑车，他家在桥那头', face: '脸2.svg' },
  { name: '白露', phone: '131 0000 0108', memory: '元旦晚会唱了《萤火虫》', face: '脸1.svg' },
]

const SEARCH = 'INPUT_WIDGET_search'
const LIST = 'NEW_LIST_VIEWER_WIDGET_class'
/**
 * Shows the size of the whole class, not the number of hits, so it stays the same while somebody
 * searches.
 */
const COUNT = 'TEXT_WIDGET_count'

/**
 * Builds a block that reads the input when it runs, so one definition serves the search, the check
 * for a name and the saving.
 */
const written = (inputId: string) => value('input_get_value', 'getInputWidgetValue', inputId)
const writeInto = (inputId: string, words: Input) =>
  statement('input_set_value', 'setInputWidgetValue', inputId, words)

/**
 * Both screens show the same picture, but each needs its own widget id, hence the suffix.
 */
const board = (id: string) =>
  picture(`IMAGE_WIDGET_${id}`, {
    title: '黑板',
    at: [0, 0],
    size: [360, 196],
    fileId: '黑板.svg',
    resizeMode: 'stretch',
  })

/**
 * The spread of textInput's result lets animationRecord sit beside its other parts. The given
 * title and placeholder come last among the properties.
 */
const field = (id: string, y: number, properties: { title: string; placeholder: string }) => ({
  ...textInput(id, {
    at: [24, y],
    size: [312, 50],
    fontSize: 17,
    valueColor: INK,
    placeholderColor: QUIET,
    templateMode: 'CONTAINED_ROUND',
    backgroundColor: BOARD,
    ...properties,
  }),
  animationRecord: { defaultMode: { error: 'defaultContainedError' } },
})

/**
 * Stands for the parameter 行 and has a meaning only inside procedures that declare it: 看一行 and
 * 再找到.
 */
const row = parameter('行')
const cell = (column: string) => cellOf(CLASS, column, row)
/**
 * Joins name, phone and memory of a row into one text. It serves two purposes: the search looks
 * inside it, and 再找到 recognises a person by it. The face is left out, so it plays no part in
 * either. A change to the columns here changes both uses.
 */
const wordsOf = (place: Block) =>
  join(...['name', 'phone', 'memory'].map((column) => cellOf(CLASS, column, place)))

/**
 * 找 empties the found table first, since old hits would otherwise remain, and then 看一行 goes
 * through the class by calling itself with the next row. That call stands outside the test for a
 * match, so rows without one do not stop the walk; with eight rows the ninth call does nothing and
 * ends it. Each hit keeps its class row in place, because the row in the list is a different
 * number. Searching 总 finds rows 1 and 4; pressing the second hit reads place and sets 第几行 to 4,
 * not 2.
 */
const list = {
  id: 'SCREEN_class',
  title: '同学们',
  backgroundColor: PAPER,
  widgets: [
    board('board'),
    text('TEXT_WIDGET_title', {
      title: '标题',
      at: [18, 28],
      size: [230, 52],
      content: '三年二班',
      color: CHALK,
      fontSize: 34,
    }),
    text(COUNT, {
      title: '几位',
      at: [18, 76],
      size: [230, 34],
      color: '#CFE0D6FF',
      fontSize: 15,
    }),
    textInput(SEARCH, {
      title: '找同学',
      at: [18, 124],
      size: [262, 44],
      placeholder: '找名字，找一件小事',
      fontSize: 16,
      valueColor: INK,
      placeholderColor: QUIET,
      templateMode: 'CONTAINED_ROUND',
      backgroundColor: CHALK,
    }),
    iconButton('BUTTON_WIDGET_add', {
      title: '添一位',
      at: [300, 126],
      size: [40, 40],
      sizeType: 'SMALL',
      color: '#E3A24FFF',
      iconId: 'ICON_add',
    }),
    ...listViewer(LIST, {
      title: '同学们',
      at: [0, 196],
      size: [360, 444],
      tableId: FOUND,
      template: 'AVATAR_AND_TITLE_SUBTITLE',
      slots: {
        avatarSlot: { column: 'face', fileId: '没找到.svg' },
        titleSlot: { column: 'name', content: '没有找到' },
        subTitleSlot: { column: 'memory', content: '换个字，再想想' },
      },
    }),
  ],
  invisibleWidgets: [
    table(CLASS, '同学', COLUMNS, people),
    table(FOUND, '找到的', { ...COLUMNS, place: '第几行' }, []),
  ],
  procedures: [
    procedureWith(
      '看一行',
      ['行'],
      when(compare(row, 'LTE', countRows(CLASS)), [
        when(contains(wordsOf(row), written(SEARCH)), [
          appendRow(FOUND, {
            name: cell('name'),
            phone: cell('phone'),
            memory: cell('memory'),
            face: cell('face'),
            place: row,
          }),
        ]),
        callProcedure('看一行', calculate(row, 'ADD', 1)),
      ]),
    ),
    procedure(
      '找',
      deleteAllRows(FOUND),
      callProcedure('看一行', 1),
      setText(COUNT, join('毕业十八年，', countRows(CLASS), ' 位同学')),
    ),
  ],
  events: [
    whenScreenOpens(callProcedure('找')),
    whenTyped(SEARCH, callProcedure('找')),
    whenRowPressed(LIST, (pressed) => [
      // Without rows the list shows its template, which can be pressed, too.
      when(compare(countRows(FOUND), 'GT', 0), [
        when(compare(pressed, 'NEQ', ''), [
          setVariable(ROW, convert(cellOf(FOUND, 'place', pressed), 'number')),
          openScreen('SCREEN_classmate'),
        ]),
      ]),
    ]),
    whenPressed('BUTTON_WIDGET_add', setVariable(ROW, 0), openScreen('SCREEN_classmate')),
  ],
}

/**
 * Has a name of its own because it is the one required field: saving checks it, and the error
 * appears and is cleared there.
 */
const NAME = 'INPUT_WIDGET_name'
/** The columns that are written by hand. */
const FIELDS = { name: NAME, phone: 'INPUT_WIDGET_phone', memory: 'INPUT_WIDGET_memory' }

/**
 * Built from the current face number whenever it is used, so the picture shown and the name saved
 * agree. Face 3 gives 脸3.svg.
 */
const faceFile = join('脸', variable(FACE), '.svg')
/**
 * Used after opening a known person and again after saving, when the words in the row may have
 * changed. Without it 再找到 would have nothing current to compare with.
 */
const remember = setVariable(WHO, wordsOf(variable(ROW)))
/**
 * Evaluated where it stands, so in the save event it also becomes true when 再找到 has just set the
 * row to 0.
 */
const isNew = compare(variable(ROW), 'EQ', 0)

const whenButtonPressed = (id: string, ...body: Block[]) =>
  whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', id, ...body)

/**
 * The stored row number can be out of date, so saving and wiping first run 再找到, which walks from
 * row 1 until the words equal those remembered at opening. Past the last row it sets 0. For
 * saving, 0 means a new row is appended and filled, so somebody wiped in the meantime is written
 * down again; for wiping it means there is nothing to delete. The search must come before the
 * cells are set, since they change the words it compares.
 */
const classmate = {
  id: 'SCREEN_classmate',
  title: '一位同学',
  backgroundColor: PAPER,
  widgets: [
    board('board2'),
    iconButton('BUTTON_WIDGET_back', {
      title: '回去',
      at: [14, 16],
      size: [40, 40],
      sizeType: 'SMALL',
      color: '#4B8271FF',
      iconId: 'ICON_back',
    }),
    picture('IMAGE_WIDGET_face', {
      title: '头像',
      at: [120, 76],
      size: [120, 120],
      borderRadius: 60,
    }),
    text('TEXT_WIDGET_hint', {
      title: '提示',
      at: [60, 196],
      size: [240, 34],
      content: '点一点，换张脸',
      color: QUIET,
      fontSize: 14,
      textAlign: 'center',
    }),
    field(NAME, 242, { title: '名字', placeholder: '叫什么名字？' }),
    field(FIELDS.phone, 308, { title: '电话', placeholder: '电话' }),
    field(FIELDS.memory, 374, { title: '记得', placeholder: '还记得哪件小事？' }),
    button('NEW_BUTTON_WIDGET_save', {
      title: '写下来',
      at: [24, 476],
      size: [312, 54],
      text: '写下来',
      textColor: CHALK,
      maxFontSize: 19,
      templateMode: 'CIRCLE_FILL',
      backgroundColor: BOARD,
    }),
    button('NEW_BUTTON_WIDGET_remove', {
      title: '擦掉',
      at: [24, 546],
      size: [312, 48],
      text: '擦掉',
      textColor: '#B5594AFF',
      maxFontSize: 17,
      templateMode: 'CIRCLE_OUTLINE',
      backgroundColor: '#D9A79DFF',
    }),
  ],
  procedures: [
    // Another tab may have wiped somebody, and all below have moved.
    procedureWith(
      '再找到',
      ['行'],
      when(
        compare(row, 'GT', countRows(CLASS)),
        [setVariable(ROW, 0)],
        [
          when(
            compare(wordsOf(row), 'EQ', variable(WHO)),
            [setVariable(ROW, row)],
            [callProcedure('再找到', calculate(row, 'ADD', 1))],
          ),
        ],
      ),
    ),
  ],
  events: [
    whenScreenOpens(
      when(
        isNew,
        [
          setVariable(FACE, 1),
          ...Object.values(FIELDS).map((id) => writeInto(id, '')),
          statement('widget_method', 'setWidgetVisible', 'NEW_BUTTON_WIDGET_remove', false),
        ],
        [
          remember,
          setVariable(FACE, convert(slice(cellOf(CLASS, 'face', variable(ROW)), 2, 2), 'number')),
          ...Object.entries(FIELDS).map(([column, id]) =>
            writeInto(id, cellOf(CLASS, column, variable(ROW))),
          ),
          statement('widget_method', 'setWidgetVisible', 'NEW_BUTTON_WIDGET_remove', true),
        ],
      ),
      setPicture('IMAGE_WIDGET_face', faceFile),
    ),
    whenWidget(
      'IMAGE_WIDGET',
      'onImagePress',
      'IMAGE_WIDGET_face',
      when(
        compare(variable(FACE), 'LT', FACE_COUNT),
        [setVariable(FACE, calculate(variable(FACE), 'ADD', 1))],
        [setVariable(FACE, 1)],
      ),
      setPicture('IMAGE_WIDGET_face', faceFile),
    ),
    whenTyped(NAME, statement('input_clear_error', 'unsetInputWidgetErrorMessage', NAME)),
    whenButtonPressed(
      'NEW_BUTTON_WIDGET_save',
      when(
        compare(lengthOf(written(NAME)), 'EQ', 0),
        [statement('input_set_error', 'setInputWidgetErrorMessage', NAME, '先写上名字')],
        [
          when(compare(variable(ROW), 'GT', 0), [callProcedure('再找到', 1)]),
          when(isNew, [appendRow(CLASS, {}), setVariable(ROW, countRows(CLASS))]),
          ...Object.entries(FIELDS).map(([column, id]) =>
            setCell(CLASS, column, variable(ROW), written(id)),
          ),
          setCell(CLASS, 'face', variable(ROW), faceFile),
          remember,
          openScreen('SCREEN_class'),
        ],
      ),
    ),
    whenButtonPressed(
      'NEW_BUTTON_WIDGET_remove',
      callProcedure('再找到', 1),
      when(compare(variable(ROW), 'GT', 0), [deleteRow(CLASS, variable(ROW))]),
      openScreen('SCREEN_class'),
    ),
    whenPressed('BUTTON_WIDGET_back', openScreen('SCREEN_class')),
  ],
}

/**
 * The computed keys keep the variable names equal to those in the blocks. Row 0 and face 1 are the
 * same state that opening the second screen for somebody new sets up.
 */
export const classmates = packWork({
  id: '1014',
  screens: [list, classmate],
  variables: { [ROW]: 0, [FACE]: 1, [WHO]: '' },
  pictures,
  icons,
})
