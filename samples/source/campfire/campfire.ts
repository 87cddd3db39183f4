// A fire in the woods around which all who play this work meet: they chat, and put wood on together.
import {
  append,
  awaited,
  branch,
  callProcedure,
  compare,
  decrease,
  increase,
  itemOf,
  join,
  lengthOf,
  lengthOfList,
  openScreen,
  parameter,
  playSound,
  procedure,
  procedureWith,
  removeItem,
  repeatWhile,
  setPicture,
  setText,
  setVariable,
  show,
  statement,
  value,
  variable,
  waitSeconds,
  when,
  whenPlayerComes,
  whenPlayerGoes,
  whenPressed,
  whenRoomFails,
  whenRoomTells,
  whenScreenOpens,
  whenTyped,
  whenWidget,
  type Block,
  type Input,
} from '../blocks.ts'
import { tones } from '../sounds.ts'
import {
  audio,
  button,
  card,
  device,
  iconButton,
  picture,
  pictureButton,
  text,
  textInput,
} from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures } from './pictures.ts'

/**
 * Everyone creates and enters the room by this one name, which is what brings all players to the
 * same fire.
 */
const ROOM = '篝火'
const SEATS = 20

const FIRELIGHT = '#FFD9A0FF'
const QUIET = '#B9B0D6FF'
const ORANGE = '#F08A45FF'

/** 0 on the way to the fire, 1 beside it, 2 gone. */
const PLACE = 'VARIABLE_在哪儿'
/**
 * Counts the logs burning now, not all that were ever added. Each message about wood adds one and
 * takes it away 8 seconds later, so logs overlap: two within that time show 火2, and a third
 * changes nothing more in the picture.
 */
const WOOD = 'VARIABLE_柴'
/**
 * The oldest line is at index 1. 听见 appends first and then removes that one if there are more than
 * five, so the list never stays longer than the places on the screen.
 */
const LINES = 'ARRAY_说过的话'

/**
 * This input belongs to the first screen, yet the fire screen reads it again for the nickname and
 * for every message sent.
 */
const NAME = 'INPUT_WIDGET_name'
const WORDS = 'INPUT_WIDGET_words'
/**
 * One text serves for the way to the fire, the number of people and failed messages; whichever is
 * set last is what stands there.
 */
const STATUS = 'TEXT_WIDGET_status'

const typed = (inputId: string) => value('input_get_value', 'getInputWidgetValue', inputId)
/**
 * Guards all that depends on the room: the loop that tries to join runs at 0, while talking,
 * adding wood and rejoining after a failure need 1.
 */
const isAt = (place: number) => compare(variable(PLACE), 'EQ', place)

/**
 * The name must be one that a whenRoomTells handler listens for, here 话 or 柴. Nothing is added to
 * the list of lines on sending; chat lines and logs show up through those handlers alone. An error
 * changes the status text, and the message is not sent again.
 */
const sendMessage = (name: string, content: Input) =>
  awaited(
    'room_send_message',
    'sendRoomMessage',
    name,
    content,
    branch(['error'], () => [setText(STATUS, '火堆没听见，等一等')]),
  )

const field = (id: string, title: string, at: [number, number], width: number, hint: string) =>
  textInput(id, {
    title,
    at,
    size: [width, 44],
    placeholder: hint,
    fontSize: 16,
    valueColor: '#33294DFF',
    placeholderColor: '#8E86A8FF',
    templateMode: 'CONTAINED_ROUND',
    backgroundColor: ORANGE,
  })

/**
 * An empty name puts an error on the input and keeps the player here. Typing clears that error,
 * and any name of at least one character opens the fire screen.
 */
const edge = {
  id: 'SCREEN_edge',
  title: '林子边',
  backgroundColor: '#1C182BFF',
  backgroundImage: '林子边.svg',
  widgets: [
    text('TEXT_WIDGET_title', {
      title: '标题',
      at: [30, 56],
      size: [300, 60],
      content: '篝火旁',
      color: FIRELIGHT,
      fontSize: 38,
      textAlign: 'center',
    }),
    text('TEXT_WIDGET_about', {
      title: '说明',
      at: [30, 112],
      size: [300, 40],
      content: '叫上朋友，一起坐一会儿',
      color: QUIET,
      textAlign: 'center',
    }),
    picture('IMAGE_WIDGET_friends', {
      title: '朋友',
      at: [20, 190],
      size: [320, 220],
      fileId: '朋友.svg',
    }),
    field(NAME, '名字', [50, 424], 260, '大家怎么叫你？'),
    button('NEW_BUTTON_WIDGET_sit', {
      title: '坐下来',
      at: [50, 506],
      size: [260, 48],
      text: '坐下来',
      textColor: '#FFFFFFFF',
      maxFontSize: 18,
      templateMode: 'CIRCLE_FILL',
      backgroundColor: ORANGE,
    }),
  ],
  events: [
    whenTyped(NAME, statement('input_clear_error', 'unsetInputWidgetErrorMessage', NAME)),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_sit',
      when(
        compare(lengthOf(typed(NAME)), 'EQ', 0),
        [statement('input_set_error', 'setInputWidgetErrorMessage', NAME, '留个名字，好招呼你')],
        [openScreen('SCREEN_fire')],
      ),
    ),
  ],
}

/**
 * Sets how many lines are kept as well as how many pairs of widgets are made. A sixth would reach
 * from 542 to 592 and run into the input at 568.
 */
const POSITIONS = [1, 2, 3, 4, 5]
const cardId = (position: number) => `IMAGE_WIDGET_line${position}`
const lineId = (position: number) => `TEXT_WIDGET_line${position}`

/**
 * Checks the length first, so no item past the end of the list is read: with two lines, just
 * places 1 and 2 are filled and shown. Nothing needs hiding again, because the list shrinks only
 * from six to five.
 */
const drawLine = (position: number): Block =>
  when(compare(lengthOfList(LINES), 'GTE', position), [
    setText(lineId(position), itemOf(LINES, position)),
    show(cardId(position)),
    show(lineId(position)),
  ])

/**
 * Opening the screen sets the place to 0 and starts 去火边, which repeats nickname, create and join
 * until the place is no longer 0. The two-second wait is skipped once joining has worked. A room
 * failure starts the loop again only at 1: at 0 it is already trying, and at 2 the player has
 * left. The leave button therefore sets 2 before it leaves the room, so that leaving is not
 * answered by joining again. 看火 goes through the sizes upwards, and the last one that fits stays.
 */
const fire = {
  id: 'SCREEN_fire',
  title: '篝火旁',
  backgroundColor: '#1C182BFF',
  backgroundImage: '火边.svg',
  widgets: [
    iconButton('BUTTON_WIDGET_leave', {
      title: '回家',
      at: [12, 12],
      size: [40, 40],
      sizeType: 'SMALL',
      color: '#4A4379FF',
      iconId: 'ICON_back',
    }),
    text(STATUS, {
      title: '在场的人',
      at: [60, 12],
      size: [240, 40],
      color: FIRELIGHT,
      textAlign: 'center',
    }),
    picture('IMAGE_WIDGET_fire', {
      title: '篝火',
      at: [60, 48],
      size: [240, 220],
      fileId: '火0.svg',
    }),
    pictureButton('NEW_BUTTON_WIDGET_wood', {
      title: '添柴',
      at: [274, 152],
      size: [70, 48],
      picture: '木柴.svg',
    }),
    text('TEXT_WIDGET_wood', {
      title: '添柴',
      at: [274, 198],
      size: [70, 28],
      content: '添柴',
      color: QUIET,
      fontSize: 14,
      textAlign: 'center',
    }),
    ...POSITIONS.flatMap((position) => {
      // Places are 58 apart and 50 high, which leaves a gap of 8. The first starts at 252 and the
      // fifth at 484.
      const y = 252 + (position - 1) * 58
      // Card and text share their height and both start hidden. The text is 14 narrower on either
      // side, which keeps the words off the card's edge.
      return [
        card(cardId(position), {
          title: '一句话',
          at: [16, y],
          size: [328, 50],
          backgroundColor: '#FFFFFF1C',
          hidden: true,
        }),
        text(lineId(position), {
          title: '一句话',
          at: [30, y],
          size: [300, 50],
          color: '#FFF6E8FF',
          fontSize: 15,
          hidden: true,
        }),
      ]
    }),
    field(WORDS, '想说的话', [16, 568], 272, '说点什么'),
    iconButton('BUTTON_WIDGET_say', {
      title: '说',
      at: [302, 570],
      size: [40, 40],
      sizeType: 'SMALL',
      color: ORANGE,
      iconId: 'ICON_send',
    }),
  ],
  invisibleWidgets: [
    device('CLOUD_ROOM_WIDGET', 'CLOUD_ROOM_WIDGET_fire', { title: '房间' }),
    audio('AUDIO_WIDGET_drop', '水滴声', '水滴'),
    audio('AUDIO_WIDGET_crackle', '噼啪声', '噼啪'),
  ],
  procedures: [
    procedure(
      '去火边',
      setText(STATUS, '正往火边走……'),
      repeatWhile(
        isAt(0),
        awaited('room_create_nickname', 'setRoomNickname', typed(NAME)),
        // Whoever comes first lights the fire: for all others the room is there already.
        awaited('room_create_room', 'createRoom', ROOM, SEATS),
        awaited(
          'room_enter_room',
          'joinRoom',
          ROOM,
          branch(['room'], () => [setVariable(PLACE, 1), callProcedure('数人')]),
          branch(['error'], () => [setText(STATUS, '路断了，再找一找……')]),
        ),
        when(isAt(0), [waitSeconds(2)]),
      ),
    ),
    procedure(
      '数人',
      awaited(
        'room_receive_room_info',
        'getUsers',
        '',
        branch(['users'], (users) => [
          setText(STATUS, join(value('array_get_length', 'getArrayLength', users), ' 个人围着火')),
        ]),
      ),
    ),
    procedureWith(
      '听见',
      ['line'],
      append(LINES, parameter('line')),
      when(compare(lengthOfList(LINES), 'GT', POSITIONS.length), [removeItem(LINES, 1)]),
      ...POSITIONS.map(drawLine),
    ),
    procedure(
      '看火',
      ...[0, 1, 2].map((size) =>
        when(compare(variable(WOOD), 'GTE', size), [
          setPicture('IMAGE_WIDGET_fire', `火${size}.svg`),
        ]),
      ),
    ),
  ],
  events: [
    whenScreenOpens(setVariable(PLACE, 0), callProcedure('去火边')),
    whenRoomFails(() => [when(isAt(1), [setVariable(PLACE, 0), callProcedure('去火边')])]),
    whenPlayerComes((name) => [
      callProcedure('听见', join(name, ' 坐到了火边')),
      callProcedure('数人'),
    ]),
    whenPlayerGoes((name) => [callProcedure('听见', join(name, ' 回家了')), callProcedure('数人')]),
    whenRoomTells('话', (line) => [playSound('AUDIO_WIDGET_drop'), callProcedure('听见', line)]),
    whenRoomTells('柴', (name) => [
      playSound('AUDIO_WIDGET_crackle'),
      callProcedure('听见', join(name, ' 添了一根柴')),
      increase(WOOD),
      callProcedure('看火'),
      waitSeconds(8),
      decrease(WOOD),
      callProcedure('看火'),
    ]),
    whenPressed(
      'BUTTON_WIDGET_say',
      when(
        isAt(1),
        [
          when(compare(lengthOf(typed(WORDS)), 'GT', 0), [
            sendMessage('话', join(typed(NAME), '：', typed(WORDS))),
            statement('input_set_value', 'setInputWidgetValue', WORDS, ''),
          ]),
        ],
        [setText(STATUS, '还在路上，到了再说')],
      ),
    ),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_wood',
      when(isAt(1), [sendMessage('柴', typed(NAME))]),
    ),
    whenPressed(
      'BUTTON_WIDGET_leave',
      setVariable(PLACE, 2),
      awaited('room_exit_room', 'leaveRoom'),
      openScreen('SCREEN_edge'),
    ),
  ],
}

/**
 * The keys of the sounds are the names the audio widgets refer to, and the pictures must include
 * 火0.svg to 火2.svg, whose names 看火 puts together from a number. In 水滴 the second tone starts at
 * 0.07, before the first ends at 0.12, so they ring together; the three of 噼啪 have gaps between
 * them.
 */
export const campfire = packWork({
  id: '1020',
  screens: [edge, fire],
  variables: { [PLACE]: 0, [WOOD]: 0, [LINES]: [] },
  pictures,
  icons,
  sounds: {
    水滴: tones({ hertz: 740, at: 0, length: 0.12 }, { hertz: 988, at: 0.07, length: 0.22 }),
    噼啪: tones(
      { hertz: 180, at: 0, length: 0.09, purity: 0.2 },
      { hertz: 240, at: 0.11, length: 0.06, purity: 0.1 },
      { hertz: 150, at: 0.24, length: 0.14, purity: 0.3 },
    ),
  },
})
