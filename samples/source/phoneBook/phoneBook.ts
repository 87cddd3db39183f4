// A phone book for grandmother: large faces, and a touch calls. The fourth place is for anybody
// from the phone's own contacts.
import {
  callMethod,
  callProcedure,
  compare,
  join,
  lengthOf,
  parameter,
  procedureWith,
  property,
  setPicture,
  setProperty,
  setText,
  setVariable,
  show,
  store,
  stored,
  value,
  variable,
  when,
  whenScreenOpens,
  whenWidget,
  type Block,
} from '../blocks.ts'
import { button, card, device, localDocument, picture, text } from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures } from './pictures.ts'

/**
 * Both the id of the packed work and the first argument of each stored and store call below, so
 * the two can't drift apart.
 */
const WORK = '1011'
const DOCUMENT = 'NEW_LOCAL_STORAGE_WIDGET_fourth'
const DIALER = 'PHONE_DIALER_WIDGET_1'
const CONTACTS = 'CONTACT_PICKER_WIDGET_1'
const HINT = 'TEXT_WIDGET_hint'
const SWAP = 'NEW_BUTTON_WIDGET_swap'
/**
 * Holds the name for the hint. The events at the start and end of a call read it, so it has to be
 * set before dialling.
 */
const CALLED = 'VARIABLE_打给谁'

const INK = '#5A4334FF'

/**
 * The order decides the place on the screen. Each name is also the file name of a face, so a name
 * changed here needs the same change in pictures.ts.
 */
const family = [
  ['女儿', '139 0000 0001'],
  ['儿子', '139 0000 0002'],
  ['孙女', '139 0000 0003'],
] as const
/**
 * The index after the last of the family, here 3.
 */
const FOURTH = family.length

const faceId = (index: number) => `IMAGE_WIDGET_face${index}`
const nameId = (index: number) => `TEXT_WIDGET_name${index}`

/**
 * Lays the places out in two columns. Index 3 gives x = 20 + 166 = 186 and y = 104 + 216 = 320. A
 * card of 154 by 202 leaves gaps of 12 and 14 between neighbours, and the face of 132 has 11 on
 * either side. The card comes first in the list, before the face and name that share its area.
 */
const place = (index: number, name: string, fileId: string) => {
  const x = 20 + (index % 2) * 166
  const y = 104 + Math.floor(index / 2) * 216
  return [
    card(`IMAGE_WIDGET_card${index}`, {
      title: '卡片',
      at: [x, y],
      size: [154, 202],
      borderRadius: 24,
    }),
    picture(faceId(index), {
      title: name,
      at: [x + 11, y + 11],
      size: [132, 132],
      fileId,
      borderRadius: 18,
      resizeMode: 'cover',
    }),
    text(nameId(index), {
      title: '名字',
      at: [x + 6, y + 147],
      size: [142, 48],
      content: name,
      color: INK,
      fontSize: 26,
      textAlign: 'center',
    }),
  ]
}

const fourth = (key: string) => stored(WORK, DOCUMENT, key)

/**
 * The arguments go by position and must keep the order of the procedure's parameters: name, then
 * face.
 */
const drawFourth = callProcedure('画第四位', fourth('名字'), fourth('头像'))

const picked = (key: string) => property(CONTACTS, key)

/**
 * The name is noted first, for the hint, and the number is put into the dialer before callNumber,
 * which gets no number of its own. The result is a list, to be spread into an event or used as a
 * branch of when.
 */
const call = (name: Block | string, number: Block | string) => [
  setVariable(CALLED, name),
  setProperty(DIALER, 'phoneNumber', number),
  callMethod(DIALER, 'callNumber'),
]

const whenFaceIsPressed = (index: number, ...body: Block[]) =>
  whenWidget('IMAGE_WIDGET', 'onImagePress', faceId(index), ...body)

/**
 * The fourth place lives in the local document. When the screen opens it is drawn if a name is
 * stored. A touch opens the contact picker while no number is stored; otherwise it calls, provided
 * the name on the screen is still the stored one, and redraws if not. A picked contact is drawn
 * and then stored under the same three keys that fourth reads. A contact without a portrait gets
 * the plain figure. The swap button appears with the first drawing, and its fixed position fits
 * below a card at index 3, which ends at y 522.
 */
export const phoneBook = packWork({
  id: WORK,
  variables: { [CALLED]: '' },
  pictures,
  icons,
  screens: [
    {
      id: 'SCREEN_phoneBook',
      title: '电话本',
      backgroundColor: '#F7D9B8FF',
      widgets: [
        text('TEXT_WIDGET_title', {
          title: '标题',
          at: [24, 16],
          size: [300, 46],
          content: '想谁，就点谁',
          color: INK,
          fontSize: 30,
        }),
        text(HINT, {
          title: '提示',
          at: [24, 60],
          size: [312, 32],
          color: '#9A7A60FF',
          fontSize: 17,
        }),
        ...family.flatMap(([name], index) => place(index, name, `${name}.svg`)),
        ...place(FOURTH, '添一位', '空位.svg'),
        button(SWAP, {
          title: '换一位',
          at: [186, 552],
          size: [154, 48],
          hidden: true,
          text: '换一位',
          textColor: INK,
          maxFontSize: 17,
          iconVisible: true,
          iconId: 'ICON_swap',
          iconColor: INK,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#FFEBD3FF',
        }),
      ],
      invisibleWidgets: [
        localDocument(DOCUMENT, '第四位', { 名字: '', 号码: '', 头像: '' }),
        device('PHONE_DIALER_WIDGET', DIALER, { title: '电话', phoneNumber: '' }),
        device('CONTACT_PICKER_WIDGET', CONTACTS, {
          title: '通讯录',
          contactName: '',
          phoneNumber: '',
          phoneNumberList: [],
          contactAvatar: '',
        }),
      ],
      procedures: [
        procedureWith(
          '画第四位',
          ['名字', '头像'],
          setText(nameId(FOURTH), parameter('名字')),
          when(
            compare(lengthOf(parameter('头像')), 'GT', 0),
            [setPicture(faceId(FOURTH), parameter('头像'))],
            [setPicture(faceId(FOURTH), '某人.svg')],
          ),
          show(SWAP),
        ),
      ],
      events: [
        whenScreenOpens(when(compare(lengthOf(fourth('名字')), 'GT', 0), [drawFourth])),
        ...family.map(([name, number], index) => whenFaceIsPressed(index, ...call(name, number))),
        whenFaceIsPressed(
          FOURTH,
          when(
            compare(lengthOf(fourth('号码')), 'GT', 0),
            [
              // Another tab may have swapped them: nobody calls whom he hasn't seen.
              when(
                compare(
                  value('text_get_value', 'getTextWidgetContent', nameId(FOURTH)),
                  'EQ',
                  fourth('名字'),
                ),
                call(fourth('名字'), fourth('号码')),
                [drawFourth],
              ),
            ],
            [callMethod(CONTACTS, 'pickContact')],
          ),
        ),
        whenWidget(
          'NEW_BUTTON_WIDGET',
          'onButtonPressPress',
          SWAP,
          callMethod(CONTACTS, 'pickContact'),
        ),
        whenWidget(
          'CONTACT_PICKER_WIDGET',
          'onContactPickerSelected',
          CONTACTS,
          callProcedure('画第四位', picked('contactName'), picked('contactAvatar')),
          store(WORK, DOCUMENT, '名字', picked('contactName')),
          store(WORK, DOCUMENT, '号码', picked('phoneNumber')),
          store(WORK, DOCUMENT, '头像', picked('contactAvatar')),
        ),
        whenWidget(
          'PHONE_DIALER_WIDGET',
          'onPhoneCallStart',
          DIALER,
          setText(HINT, join('正在打给', variable(CALLED))),
        ),
        whenWidget(
          'PHONE_DIALER_WIDGET',
          'onPhoneCallEnd',
          DIALER,
          setText(HINT, join('刚和', variable(CALLED), '通过电话')),
        ),
      ],
    },
  ],
})
