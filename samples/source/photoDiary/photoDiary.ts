// A photo and a line for each day. All of it stays on the phone.
import { readFileSync } from 'node:fs'

import {
  appendRow,
  both,
  callMethod,
  callProcedure,
  cellOf,
  choosePhoto,
  compare,
  countRows,
  decrease,
  deleteRow,
  hide,
  increase,
  join,
  procedure,
  property,
  setProperty,
  setText,
  setVariable,
  show,
  takePhoto,
  value,
  variable,
  when,
  whenScreenOpens,
  whenTyped,
  whenWidget,
  whenWidgetTells,
  type Block,
} from '../blocks.ts'
import {
  button,
  device,
  extensionWidget,
  pictureButton,
  table,
  text,
  textInput,
} from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, photos, pictures } from './pictures.ts'

const TYPE = 'UNSAFE_EXTENSION_POLAROID'
/**
 * The id of the one widget of this type. Events need both: the type to name the kind, the id to
 * name the widget.
 */
const POLAROID = `${TYPE}_1`
const DIARY = 'TABLE_DATA_WIDGET_diary'
const DIALOG = 'DIALOG_WIDGET_1'

const PAGE_NUMBER = 'TEXT_WIDGET_page'
const BACK = 'NEW_BUTTON_WIDGET_back'
const FORWARD = 'NEW_BUTTON_WIDGET_forward'
const TEAR_OUT = 'NEW_BUTTON_WIDGET_tear'
const TAKE = 'NEW_BUTTON_WIDGET_take'
const CHOOSE = 'NEW_BUTTON_WIDGET_choose'
const WORDS = 'INPUT_WIDGET_words'
const KEEP = 'NEW_BUTTON_WIDGET_keep'
const THROW_AWAY = 'NEW_BUTTON_WIDGET_throw'

/** The row that is shown, or 0 while a new photo is. */
const PAGE = 'VARIABLE_第几页'

const INK = '#5B3F3AFF'
const QUIET = '#A37A6EFF'
const CORAL = '#D2694FFF'

/**
 * A block that reads the variable when the work runs, not a number, so it can be compared only
 * through blocks such as compare. Rows count from 1, which leaves 0 free.
 */
const page = variable(PAGE)
const pageCount = countRows(DIARY)

/**
 * Checks one text on the photo against the diary's row at the current page. The key is the
 * widget's property and the column is the table's title for it, such as words and 一句话.
 */
const isShown = (key: string, column: string) =>
  compare(property(POLAROID, key), 'EQ', cellOf(DIARY, column, page))

/**
 * Gives the same form as the days in the first rows, 5月3日 and then the day's name. The year isn't
 * part of it.
 */
const today = join(
  value('current_date', 'getCurrentMonth'),
  '月',
  value('current_date', 'getCurrentDate'),
  '日 ',
  value('current_date', 'getCurrentDayName'),
)

/**
 * The look is spread last, so it can add to the settings above or replace them.
 */
const lowButton = (id: string, content: string, x: number, look: object) =>
  button(id, {
    title: content,
    at: [x, 560],
    size: [154, 52],
    text: content,
    maxFontSize: 18,
    ...look,
  })

/**
 * The title is also the file name of the picture, so the two change together.
 */
const roundButton = (id: string, title: string, at: [number, number]) =>
  pictureButton(id, { title, at, size: [40, 40], picture: `${title}.svg` })

const filled = { textColor: '#FFFFFFFF', templateMode: 'CIRCLE_FILL', backgroundColor: CORAL }
const white = { textColor: INK, templateMode: 'CIRCLE_FILL', backgroundColor: '#FFFDF8FF' }

/**
 * The widgets for turning pages and those for a new photo share the same space: the words lie at y
 * 506 like the page number, and the button for keeping lies exactly where the one for taking does.
 * One group has to be hidden whenever the other is shown. The button for tearing out is left out
 * because it also depends on whether the diary has a page.
 */
const reading = [TAKE, CHOOSE, BACK, PAGE_NUMBER, FORWARD]
const writing = [WORDS, KEEP, THROW_AWAY]

const whenButtonPressed = (id: string, ...body: Block[]) =>
  whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', id, ...body)

/**
 * Hands the photo to the widget and stops there. The screen changes to writing when the widget
 * reports onDeveloped; after onSpoilt there is just a message, and the page stays as it was.
 */
const develop = (photo: Block) => [callMethod(POLAROID, 'develop', photo)]

/**
 * Every way back to reading goes through 翻开, which shows the right widgets and fills the photo
 * from the row at the current page. 翻到最后 sets the page to the number of rows first, so it suits a
 * new row, a torn out one and a photo thrown away; with no rows left the page becomes 0 and the
 * empty page appears. Turning forward asks for a page above 0, so a new photo can't be turned
 * away. Tearing out deletes only after the answer 撕掉, which must match the dialog's button
 * exactly. The path of polaroid.jsx is relative to the directory Node is started in.
 */
export const photoDiary = packWork({
  id: '1012',
  variables: { [PAGE]: 0 },
  pictures,
  icons,
  extensionWidgets: { [TYPE]: readFileSync('samples/source/photoDiary/polaroid.jsx', 'utf8') },
  screens: [
    {
      id: 'SCREEN_diary',
      title: '拍立得日记',
      backgroundColor: '#EFD3C6FF',
      backgroundImage: '桌布.svg',
      widgets: [
        text('TEXT_WIDGET_title', {
          title: '标题',
          at: [24, 18],
          size: [240, 44],
          content: '拍立得日记',
          color: INK,
          fontSize: 26,
        }),
        roundButton(TEAR_OUT, '撕掉', [300, 20]),
        extensionWidget(POLAROID, TYPE, {
          title: '照片',
          at: [14, 72],
          size: [332, 424],
          photo: '',
          words: '',
          day: '',
        }),
        text(PAGE_NUMBER, {
          title: '页码',
          at: [132, 506],
          size: [96, 40],
          color: QUIET,
          textAlign: 'center',
        }),
        roundButton(BACK, '往前翻', [92, 506]),
        roundButton(FORWARD, '往后翻', [228, 506]),
        textInput(WORDS, {
          title: '一句话',
          at: [24, 506],
          size: [312, 44],
          hidden: true,
          placeholder: '写一句话……',
          fontSize: 17,
          valueColor: INK,
          placeholderColor: QUIET,
          backgroundMode: 'IMAGE',
          backgroundImage: '纸条.svg',
          imageResizeMode: 'stretch',
        }),
        lowButton(TAKE, '拍一张', 20, {
          ...filled,
          iconVisible: true,
          iconId: 'ICON_camera',
          iconColor: '#FFFFFFFF',
        }),
        lowButton(CHOOSE, '选一张', 186, {
          ...white,
          iconVisible: true,
          iconId: 'ICON_album',
          iconColor: INK,
        }),
        lowButton(KEEP, '收进日记', 20, { ...filled, hidden: true }),
        lowButton(THROW_AWAY, '不要了', 186, { ...white, hidden: true }),
      ],
      invisibleWidgets: [
        table(DIARY, '日记', { photo: '照片', words: '一句话', day: '日期' }, [
          { photo: photos.breakfast, words: '煎蛋没有破，今天会顺利的。', day: '5月3日 星期六' },
          { photo: photos.sea, words: '等到了最后一班船，和一片晚霞。', day: '5月4日 星期日' },
        ]),
        device('DIALOG_WIDGET', DIALOG, { title: '对话框', style: 'styleA', themeColor: CORAL }),
      ],
      procedures: [
        procedure(
          '翻开',
          ...writing.map(hide),
          ...reading.map(show),
          when(
            compare(pageCount, 'EQ', 0),
            [
              ...[TEAR_OUT, BACK, FORWARD].map(hide),
              setProperty(POLAROID, 'photo', ''),
              setProperty(POLAROID, 'words', '第一页还空着，今天拍点什么？'),
              setProperty(POLAROID, 'day', today),
              setText(PAGE_NUMBER, ''),
            ],
            [
              show(TEAR_OUT),
              setProperty(POLAROID, 'photo', cellOf(DIARY, '照片', page)),
              setProperty(POLAROID, 'words', cellOf(DIARY, '一句话', page)),
              setProperty(POLAROID, 'day', cellOf(DIARY, '日期', page)),
              setText(PAGE_NUMBER, join(page, ' / ', pageCount)),
            ],
          ),
        ),
        procedure('往前翻', when(compare(page, 'GT', 1), [decrease(PAGE), callProcedure('翻开')])),
        procedure(
          '往后翻',
          when(both(compare(page, 'GT', 0), compare(page, 'LT', pageCount)), [
            increase(PAGE),
            callProcedure('翻开'),
          ]),
        ),
        procedure('翻到最后', setVariable(PAGE, pageCount), callProcedure('翻开')),
      ],
      events: [
        whenScreenOpens(callProcedure('翻到最后')),
        whenWidget(TYPE, 'onTurnBack', POLAROID, callProcedure('往前翻')),
        whenWidget(TYPE, 'onTurnForward', POLAROID, callProcedure('往后翻')),
        whenButtonPressed(BACK, callProcedure('往前翻')),
        whenButtonPressed(FORWARD, callProcedure('往后翻')),
        whenButtonPressed(TAKE, takePhoto(develop)),
        whenButtonPressed(CHOOSE, choosePhoto(develop)),
        whenWidget(
          TYPE,
          'onDeveloped',
          POLAROID,
          setVariable(PAGE, 0),
          setProperty(POLAROID, 'day', today),
          setProperty(WORDS, 'value', ''),
          hide(TEAR_OUT),
          ...reading.map(hide),
          ...writing.map(show),
        ),
        whenWidget(
          TYPE,
          'onSpoilt',
          POLAROID,
          callMethod(DIALOG, 'message', '这张照片打不开', '换一张试试吧。', '好', '', false),
        ),
        whenTyped(WORDS, setProperty(POLAROID, 'words', property(WORDS, 'value'))),
        whenButtonPressed(
          KEEP,
          appendRow(DIARY, {
            photo: property(POLAROID, 'photo'),
            words: property(POLAROID, 'words'),
            day: property(POLAROID, 'day'),
          }),
          callProcedure('翻到最后'),
        ),
        whenButtonPressed(THROW_AWAY, callProcedure('翻到最后')),
        whenButtonPressed(
          TEAR_OUT,
          // Another tab may have changed the diary: the question is only about what one has seen.
          when(
            both(isShown('words', '一句话'), isShown('day', '日期')),
            [
              callProcedure('翻开'),
              callMethod(
                DIALOG,
                'select',
                '撕掉这一页？',
                '撕掉就找不回来了。',
                '撕掉',
                '留着',
                false,
              ),
            ],
            [callProcedure('翻到最后')],
          ),
        ),
        whenWidgetTells('DIALOG_WIDGET', 'onSelectOption', DIALOG, 'selectedOption', (answer) => [
          when(value('text_compare', 'compareNumbers', 'EQ', answer, '撕掉'), [
            deleteRow(DIARY, page),
            callProcedure('翻到最后'),
          ]),
        ]),
      ],
    },
  ],
})
