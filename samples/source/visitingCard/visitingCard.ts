// A visiting card that other phones read by its code. It receives other cards from photos.
import {
  callMethod,
  callProcedure,
  choosePhoto,
  compare,
  contains,
  itemOf,
  join,
  lengthOf,
  procedure,
  setPicture,
  setText,
  setVariable,
  slice,
  store,
  stored,
  value,
  when,
  whenScreenOpens,
  whenWidget,
  whenWidgetTells,
  type Block,
} from '../blocks.ts'
import { button, card, device, localDocument, picture, text } from '../widgets.ts'
import { packWork } from '../work.ts'
import { pictures } from './pictures.ts'

/**
 * Has to be the same id in packWork as in the store and stored blocks, for these find the document
 * by work and document together.
 */
const WORK = '1006'
const DOCUMENT = 'NEW_LOCAL_STORAGE_WIDGET_me'
const NAME = 'TEXT_WIDGET_name'
const PHONE = 'TEXT_WIDGET_phone'
/**
 * Has no picture of its own at first. It gets one when MAKER reports that the code is ready.
 */
const CODE = 'IMAGE_WIDGET_code'
const CHANGE = 'NEW_BUTTON_WIDGET_change'
const RECEIVE = 'NEW_BUTTON_WIDGET_receive'

/**
 * MAKER and READER answer by events, not by a returned value. What needs the code picture goes
 * into onDataUrlSuccess, and what needs the text of a scanned photo into onScanSuccess, rather
 * than behind the call.
 */
const MAKER = 'QRCODE_WIDGET_1'
const READER = 'QR_SCANNER_WIDGET_1'
/**
 * Name and telephone number have a dialog each, since the finished input tells only the words: the
 * dialog it comes from decides under which key they are stored. The first dialog also shows the
 * messages of tell.
 */
const NAME_DIALOG = 'DIALOG_WIDGET_name'
const PHONE_DIALOG = 'DIALOG_WIDGET_phone'
/** The parts of a card that was received. */
const PARTS = 'VARIABLE_名片'

const INK = '#23414FFF'
const PINE = '#2F7F79FF'

/**
 * Gives a block that reads the document when it runs. So the text of the code, which is joined
 * from two of these, has the present name and number each time 画名片 runs.
 */
const mine = (key: string) => stored(WORK, DOCUMENT, key)

/** Phones offer to keep such a text as a contact. */
const contact = join('MECARD:N:', mine('名字'), ';TEL:', mine('电话'), ';;')

const dialog = (id: string, title: string) =>
  device('DIALOG_WIDGET', id, { title, style: 'styleA', themeColor: PINE })

/**
 * Input without any characters leaves the stored value alone. The card is drawn again in either
 * case, and since 画名片 sets both texts and asks for a new code, what people read and what their
 * phones scan stay the same.
 */
const changed = (dialogId: string, key: string) =>
  whenWidgetTells('DIALOG_WIDGET', 'onFinishInput', dialogId, 'inputText', (input) => [
    when(compare(lengthOf(input), 'GT', 0), [store(WORK, DOCUMENT, key, input)]),
    callProcedure('画名片'),
  ])

/**
 * Joins the words, plain strings and blocks alike, into a single text. The three ways in which a
 * scan can end, a card, another code or an error, all report through here.
 */
const tell = (title: string, ...words: (Block | string)[]) =>
  callMethod(NAME_DIALOG, 'message', title, join(...words), '好', '', false)

/** What follows the part's own name. */
const valueOf = (position: number, name: string) =>
  slice(itemOf(PARTS, position), name.length + 1, 100)

/**
 * Two of these fill the width of the card above them: at x = 20 and 188, each 152 wide, they leave
 * a gap of 16 and end at 340, just like the card. The look is spread last, so it can replace any
 * of the shared values.
 */
const lowButton = (id: string, content: string, x: number, look: object) =>
  button(id, {
    title: content,
    at: [x, 548],
    size: [152, 48],
    text: content,
    maxFontSize: 17,
    ...look,
  })

/**
 * Both buttons listen for this event, each through its own id.
 */
const pressed = 'onButtonPressPress'

/**
 * A received text such as MECARD:N:Ann;TEL:123;; is split at the semicolons. Part 1 is
 * MECARD:N:Ann, and as its name has 9 characters, valueOf starts at the 10th and gets Ann; part 2
 * is TEL:123, read from the 5th on. This relies on the name coming first and the number second,
 * the order in which contact writes them, so a change to that text needs the same change in the
 * reading.
 */
export const visitingCard = packWork({
  id: WORK,
  variables: { [PARTS]: [] },
  pictures,
  screens: [
    {
      id: 'SCREEN_card',
      title: '名片',
      backgroundColor: '#CFE5DFFF',
      backgroundImage: '山.svg',
      widgets: [
        card('IMAGE_WIDGET_card', {
          title: '卡片',
          at: [20, 76],
          size: [320, 444],
          borderRadius: 28,
        }),
        picture('IMAGE_WIDGET_face', {
          title: '头像',
          at: [130, 26],
          size: [100, 100],
          fileId: '头像.svg',
        }),
        text(NAME, {
          title: '名字',
          at: [40, 136],
          size: [280, 48],
          color: INK,
          fontSize: 28,
          textAlign: 'center',
        }),
        text(PHONE, {
          title: '电话',
          at: [40, 180],
          size: [280, 36],
          color: PINE,
          fontSize: 18,
          textAlign: 'center',
        }),
        picture(CODE, { title: '二维码', at: [70, 230], size: [220, 220] }),
        text('TEXT_WIDGET_hint', {
          title: '提示',
          at: [40, 462],
          size: [280, 36],
          content: '扫一扫，存下我的电话',
          color: '#7C949BFF',
          fontSize: 14,
          textAlign: 'center',
        }),
        lowButton(CHANGE, '改一改', 20, {
          textColor: '#FFFFFFFF',
          templateMode: 'CIRCLE_FILL',
          backgroundColor: PINE,
        }),
        lowButton(RECEIVE, '收名片', 188, {
          textColor: PINE,
          templateMode: 'CIRCLE_OUTLINE',
          backgroundColor: PINE,
        }),
      ],
      invisibleWidgets: [
        localDocument(DOCUMENT, '我', { 名字: '林小雨', 电话: '138 0000 0000' }),
        device('QRCODE_WIDGET', MAKER, {
          title: '生成二维码',
          dark: INK,
          light: '#FFFFFFFF',
          margin: 1,
          errorCorrectionLevel: '15%',
        }),
        device('QR_SCANNER_WIDGET', READER, { title: '识别二维码' }),
        dialog(NAME_DIALOG, '名字对话框'),
        dialog(PHONE_DIALOG, '电话对话框'),
      ],
      procedures: [
        procedure(
          '画名片',
          setText(NAME, mine('名字')),
          setText(PHONE, mine('电话')),
          callMethod(MAKER, 'textToDataUrl', contact),
        ),
      ],
      events: [
        whenScreenOpens(callProcedure('画名片')),
        whenWidgetTells('QRCODE_WIDGET', 'onDataUrlSuccess', MAKER, 'dataUrl', (code) => [
          setPicture(CODE, code),
        ]),
        whenWidget(
          'NEW_BUTTON_WIDGET',
          pressed,
          CHANGE,
          callMethod(NAME_DIALOG, 'prompt', '你叫什么名字？', '', '名字', true),
          callMethod(PHONE_DIALOG, 'prompt', '你的电话是多少？', '', '电话', true),
        ),
        changed(NAME_DIALOG, '名字'),
        changed(PHONE_DIALOG, '电话'),
        whenWidget(
          'NEW_BUTTON_WIDGET',
          pressed,
          RECEIVE,
          choosePhoto((photo) => [callMethod(READER, 'scanImage', photo)]),
        ),
        whenWidgetTells('QR_SCANNER_WIDGET', 'onScanSuccess', READER, 'content', (content) => [
          when(
            contains(content, 'MECARD:N:'),
            [
              setVariable(PARTS, value('text_split', 'splitString', content, ';')),
              tell('收到一张名片', valueOf(1, 'MECARD:N:'), '\n', valueOf(2, 'TEL:')),
            ],
            [tell('这不是名片', content)],
          ),
        ]),
        whenWidgetTells('QR_SCANNER_WIDGET', 'onScanError', READER, 'error', (error) => [
          tell('没有收到名片', error),
        ]),
      ],
    },
  ],
})
