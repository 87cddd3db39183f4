// A tea shop: mix a cup, write a name on the bag, say when it is fetched, and find the way.
import {
  callProcedure,
  compare,
  contains,
  hide,
  increase,
  join,
  lengthOf,
  openScreen,
  procedure,
  setPicture,
  setText,
  setVariable,
  show,
  slice,
  statement,
  value,
  variable,
  waitSeconds,
  when,
  whenChosen,
  whenDatePicked,
  whenPageFails,
  whenPressed,
  whenScreenOpens,
  whenSlid,
  whenSwitched,
  whenTicked,
  whenTimePicked,
  whenTyped,
  whenWidget,
  type Block,
} from '../blocks.ts'
import {
  button,
  card,
  checkbox,
  datePicker,
  iconButton,
  picture,
  radio,
  slider,
  text,
  textInput,
  timePicker,
  toggle,
  webView,
} from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures } from './pictures.ts'

/**
 * Colours given to widgets carry two more digits for opacity, FF being solid; those within the SVG
 * pictures do without.
 */
const INK = '#4B3425FF'
const QUIET = '#9A7F6BFF'
const TEA = '#C9703FFF'
const CREAM = '#FBF0E0FF'
const FIELD = '#F8EFE3FF'

/**
 * The place in the list matters: the radio reports the choice as a number from 1, which picks the
 * picture 茶底1.svg and so on, and the ticket turns the same number back into a name.
 */
const TEAS = ['红茶拿铁', '抹茶牛乳', '芋泥鲜奶']
/**
 * Each extra is tied by its place to a layer, a picture file and a checkbox number, all counted
 * from 1. The ticks are looked up as digits in a text, which tells up to nine extras apart; with
 * ten, 1 would also be found in 10.
 */
const EXTRAS = ['珍珠', '椰果', '奶盖']
const PRICE = 15
/**
 * Added once for each ticked extra: none costs 15, one 17, all three 15 + 3 * 2 = 21.
 */
const PRICE_OF_EXTRA = 2

/**
 * Holds a number from 1, not the name of the tea.
 */
const CHOSEN_TEA = 'VARIABLE_茶底'
/**
 * Written by the procedure 加料 and read again on the ticket, which doesn't reckon the price anew.
 */
const TOTAL = 'VARIABLE_价钱'
/**
 * The id is shared by two screens: the bag has the input, and the ticket reads the name from it.
 * The same goes for DATE and TIME.
 */
const NAME = 'INPUT_WIDGET_name'
const DATE = 'DATE_PICKER_WIDGET_fetch'
const TIME = 'TIME_PICKER_WIDGET_fetch'

/**
 * On screens with a back button x is 60, since that button takes up 14 to 54.
 */
const heading = (id: string, content: string, x: number) =>
  text(id, { title: '标题', at: [x, 14], size: [240, 44], content, color: INK, fontSize: 26 })

/**
 * The content serves as title too. The default width suits two or three characters; the sugar
 * label asks for 140, because it also has to hold its percentage.
 */
const label = (id: string, content: string, [x, y]: [number, number], width = 80) =>
  text(id, { title: content, at: [x, y], size: [width, 40], content, color: INK, fontSize: 15 })

/**
 * Makes only the look. What a press does is set in the events of the screen, under the same id.
 */
const mainButton = (id: string, content: string, x: number, y: number, width: number) =>
  button(id, {
    title: content,
    at: [x, y],
    size: [width, 48],
    text: content,
    textColor: '#FFFFFFFF',
    maxFontSize: 18,
    templateMode: 'CIRCLE_FILL',
    backgroundColor: TEA,
  })

/**
 * An older kind of widget than mainButton by its id prefix, BUTTON_WIDGET, so its presses are
 * caught with whenPressed and not with whenButtonPressed.
 */
const backButton = (id: string) =>
  iconButton(id, {
    title: '返回',
    at: [14, 16],
    size: [40, 40],
    sizeType: 'SMALL',
    color: TEA,
    iconId: 'ICON_back',
  })

/**
 * For ids that begin with NEW_BUTTON_WIDGET, the ones mainButton is given.
 */
const whenButtonPressed = (id: string, ...body: Block[]) =>
  whenWidget('NEW_BUTTON_WIDGET', 'onButtonPressPress', id, ...body)

/**
 * Every layer gets the same place and size, and the pictures share one viewBox, so ice and extras
 * land in the right spot in the cup without any offsets.
 */
const ofCup = (id: string, title: string, fileId: string, hidden = false) =>
  picture(id, { title, at: [6, 78], size: [176, 244], fileId, hidden })

/**
 * Gives IMAGE_WIDGET_extra1 to 3. Both the widgets and the procedure 加料 go through this list, so
 * each checkbox option shows and hides its own layer.
 */
const extraLayers = EXTRAS.map((_, index) => `IMAGE_WIDGET_extra${index + 1}`)

/**
 * No event sets this screen up when it opens, so its first look is written out and has to agree
 * with itself and with the variables of packWork: first tea and 茶底1.svg, first extra ticked and
 * the only layer shown, sugar 50 in slider and label, price 15 + 2. From then on each control
 * updates its own part, and IMAGE_WIDGET_sip, listed after the layers in the same place, takes the
 * press on the cup.
 */
const mix = {
  id: 'SCREEN_mix',
  title: '调一杯',
  backgroundColor: CREAM,
  widgets: [
    heading('TEXT_WIDGET_shop', '半糖茶铺', 16),
    text('TEXT_WIDGET_words', {
      title: '一句话',
      at: [16, 46],
      size: [320, 40],
      content: '今天想喝什么？',
      color: QUIET,
      fontSize: 15,
    }),
    ofCup('IMAGE_WIDGET_tea', '茶', '茶底1.svg'),
    ofCup('IMAGE_WIDGET_ice', '冰块', '冰块.svg'),
    ...extraLayers.map((id, index) => ofCup(id, EXTRAS[index]!, `配料${index + 1}.svg`, index > 0)),
    ofCup('IMAGE_WIDGET_sip', '喝一口', ''),
    radio('RADIO_WIDGET_tea', {
      title: '茶底',
      at: [188, 118],
      size: [156, 168],
      options: TEAS,
      chosen: TEAS[0],
      color: TEA,
    }),
    card('IMAGE_WIDGET_card', { title: '卡片', at: [16, 334], size: [328, 170], borderRadius: 20 }),
    label('TEXT_WIDGET_sugar', '糖度 50%', [26, 344], 140),
    slider('SLIDER_WIDGET_sugar', {
      title: '糖度',
      at: [30, 390],
      size: [142, 24],
      value: 50,
      step: 10,
      color: TEA,
    }),
    label('TEXT_WIDGET_ice', '加冰', [26, 444]),
    toggle('SWITCH_WIDGET_ice', {
      title: '加冰',
      at: [116, 450],
      size: [56, 28],
      value: true,
      color: TEA,
    }),
    label('TEXT_WIDGET_extras', '加点料', [204, 344], 120),
    checkbox('CHECKBOX_WIDGET_extras', {
      title: '加料',
      at: [210, 386],
      size: [124, 100],
      options: EXTRAS,
      chosen: EXTRAS[0],
      color: TEA,
    }),
    text('TEXT_WIDGET_price', {
      title: '价钱',
      at: [16, 540],
      size: [120, 56],
      content: `¥ ${PRICE + PRICE_OF_EXTRA}`,
      color: INK,
      fontSize: 30,
    }),
    mainButton('NEW_BUTTON_WIDGET_done', '就这一杯', 172, 544, 172),
  ],
  procedures: [
    procedure(
      '加料',
      setVariable(TOTAL, PRICE),
      ...extraLayers.map((layer, index) => {
        // Asks for the numbers of the ticked options, afresh for each extra.
        const ticked = value(
          'checkbox_get_selected',
          'getCheckboxWidgetSelectedOptionIndex',
          'CHECKBOX_WIDGET_extras',
        )
        // The total was set back to PRICE just before, so each run counts from the start and
        // unticking needs no subtraction. With the first and third ticked it goes 15, 17, 19, and
        // the second layer is hidden. Join makes a text of the ticked numbers, in which the digit
        // is then looked for.
        return when(
          contains(join(ticked), `${index + 1}`),
          [show(layer), increase(TOTAL, PRICE_OF_EXTRA)],
          [hide(layer)],
        )
      }),
      setText('TEXT_WIDGET_price', join('¥ ', variable(TOTAL))),
    ),
  ],
  events: [
    whenChosen('RADIO_WIDGET_tea', (chosen) => [
      setVariable(CHOSEN_TEA, chosen),
      setPicture('IMAGE_WIDGET_tea', join('茶底', chosen, '.svg')),
    ]),
    whenTicked('CHECKBOX_WIDGET_extras', () => [callProcedure('加料')]),
    whenSlid('SLIDER_WIDGET_sugar', (sugar) => [
      setText('TEXT_WIDGET_sugar', join('糖度 ', sugar, '%')),
    ]),
    whenSwitched('SWITCH_WIDGET_ice', (isCold) => [
      when(isCold, [show('IMAGE_WIDGET_ice')], [hide('IMAGE_WIDGET_ice')]),
    ]),
    whenWidget(
      'IMAGE_WIDGET',
      'onImagePress',
      'IMAGE_WIDGET_sip',
      setText('TEXT_WIDGET_words', '咕嘟咕嘟……好喝！'),
      waitSeconds(2),
      setText('TEXT_WIDGET_words', '今天想喝什么？'),
    ),
    whenButtonPressed('NEW_BUTTON_WIDGET_done', openScreen('SCREEN_bag')),
  ],
}

/**
 * A block, not a text: wherever it is placed, the input is read at that moment. The bag, the check
 * before ordering and the ticket thus all see what was typed last.
 */
const name = value('input_get_value', 'getInputWidgetValue', NAME)

/**
 * Typing copies the name onto the bag and takes away any error message. Ordering is the only way
 * on to the ticket: with an empty name the input shows an error and the screen stays, otherwise
 * the ticket opens. Both pickers start from the same moment; Date.UTC counts months from 0, so its
 * 4 means May, and the hour is in UTC.
 */
const bag = {
  id: 'SCREEN_bag',
  title: '写名字',
  backgroundColor: CREAM,
  widgets: [
    backButton('BUTTON_WIDGET_toCup'),
    heading('TEXT_WIDGET_bagTitle', '给谁带的？', 60),
    picture('IMAGE_WIDGET_bag', {
      title: '纸袋',
      at: [60, 70],
      size: [240, 230],
      fileId: '纸袋.svg',
    }),
    text('TEXT_WIDGET_onBag', {
      title: '袋子上的名字',
      at: [116, 166],
      size: [128, 60],
      content: '？',
      color: INK,
      fontSize: 26,
      textAlign: 'center',
    }),
    card('IMAGE_WIDGET_bagCard', {
      title: '卡片',
      at: [16, 312],
      size: [328, 200],
      borderRadius: 20,
    }),
    label('TEXT_WIDGET_name', '名字', [26, 326]),
    textInput(NAME, {
      title: '名字',
      at: [92, 326],
      size: [236, 40],
      placeholder: '写在袋子上',
      fontSize: 16,
      templateMode: 'CONTAINED_ROUND',
      backgroundColor: TEA,
    }),
    label('TEXT_WIDGET_date', '哪天取', [26, 396]),
    datePicker(DATE, {
      title: '哪天取',
      at: [92, 398],
      size: [236, 36],
      timeStamp: Date.UTC(2027, 4, 2, 7, 30),
      color: INK,
      backgroundColor: FIELD,
    }),
    label('TEXT_WIDGET_time', '几点取', [26, 450]),
    timePicker(TIME, {
      title: '几点取',
      at: [92, 452],
      size: [236, 36],
      timeStamp: Date.UTC(2027, 4, 2, 7, 30),
      color: INK,
      backgroundColor: FIELD,
    }),
    mainButton('NEW_BUTTON_WIDGET_order', '下单', 40, 548, 280),
  ],
  events: [
    whenPressed('BUTTON_WIDGET_toCup', openScreen('SCREEN_mix')),
    whenTyped(
      NAME,
      setText('TEXT_WIDGET_onBag', name),
      statement('input_unset_error', 'unsetInputWidgetErrorMessage', NAME),
    ),
    whenDatePicked(DATE, () => [setText('TEXT_WIDGET_bagTitle', '记下日子了')]),
    whenTimePicked(TIME, () => [setText('TEXT_WIDGET_bagTitle', '准时等你')]),
    whenButtonPressed(
      'NEW_BUTTON_WIDGET_order',
      when(
        compare(lengthOf(name), 'EQ', 0),
        [statement('input_set_error', 'setInputWidgetErrorMessage', NAME, '留个名字，好叫你')],
        [openScreen('SCREEN_ticket')],
      ),
    ),
  ],
}

/**
 * Reads one part of the date for each call, so the ticket uses it twice and puts the words for
 * month and day in between.
 */
const dayPart = (part: 'month' | 'date') =>
  value('date_picker_get_value', 'getDatePickerValue', DATE, part)

/**
 * Made without content, as the text is known only when the ticket opens. From 34 and 292 wide it
 * ends at 326, within the paper, which spans 16 to 344.
 */
const onTicket = (id: string, title: string, y: number, fontSize: number, color = INK) =>
  text(id, { title, at: [34, y], size: [292, 40], color, fontSize })

/**
 * Everything on the paper is filled in on opening, from the variables and from the controls of the
 * other two screens, so a changed cup or name shows the next time. One when is built for each tea
 * and only the one with the chosen number applies: 2 writes 抹茶牛乳. If the map fails to load, the
 * line above it says so, and the rest of the ticket doesn't depend on it.
 */
const ticket = {
  id: 'SCREEN_ticket',
  title: '小票',
  backgroundColor: CREAM,
  widgets: [
    backButton('BUTTON_WIDGET_toBag'),
    heading('TEXT_WIDGET_ticketTitle', '收到！', 60),
    picture('IMAGE_WIDGET_ticket', {
      title: '小票',
      at: [16, 70],
      size: [328, 236],
      fileId: '小票.svg',
    }),
    onTicket('TEXT_WIDGET_for', '给谁', 82, 22),
    onTicket('TEXT_WIDGET_order', '点了什么', 144, 16),
    onTicket('TEXT_WIDGET_when', '什么时候', 180, 16),
    onTicket('TEXT_WIDGET_pay', '价钱', 222, 26, TEA),
    text('TEXT_WIDGET_way', {
      title: '怎么走',
      at: [16, 312],
      size: [328, 40],
      content: '店在西湖边，跟着地图走：',
      color: QUIET,
      fontSize: 15,
    }),
    webView('WEB_VIEW_WIDGET_map', {
      title: '地图',
      at: [16, 352],
      size: [328, 180],
      url: 'https://www.openstreetmap.org/export/embed.html?bbox=120.13%2C30.24%2C120.16%2C30.26&marker=30.25%2C120.145',
    }),
    mainButton('NEW_BUTTON_WIDGET_again', '再来一杯', 40, 556, 280),
  ],
  events: [
    whenScreenOpens(
      setText('TEXT_WIDGET_for', join('给 ', name)),
      ...TEAS.map((tea, index) =>
        when(compare(variable(CHOSEN_TEA), 'EQ', index + 1), [
          setText(
            'TEXT_WIDGET_order',
            join(
              tea,
              '，糖度 ',
              value('slider_get_value', 'getSliderWidgetValue', 'SLIDER_WIDGET_sugar'),
              '%',
            ),
          ),
        ]),
      ),
      setText(
        'TEXT_WIDGET_when',
        join(
          dayPart('month'),
          '月',
          dayPart('date'),
          '日 ',
          slice(value('time_picker_get_time', 'getTimePickerTime', TIME), 1, 5),
          ' 来取',
        ),
      ),
      setText('TEXT_WIDGET_pay', join('¥ ', variable(TOTAL))),
    ),
    whenPageFails(
      'WEB_VIEW_WIDGET_map',
      setText('TEXT_WIDGET_way', '店在西湖边。没有网，地图打不开。'),
    ),
    whenPressed('BUTTON_WIDGET_toBag', openScreen('SCREEN_bag')),
    whenButtonPressed('NEW_BUTTON_WIDGET_again', openScreen('SCREEN_mix')),
  ],
}

/**
 * The starting values repeat what the first screen shows, tea 1 and a price of 17. Without them,
 * an order placed before any control is touched would have no tea or price for the ticket.
 */
export const teaShop = packWork({
  id: '1010',
  screens: [mix, bag, ticket],
  variables: { [CHOSEN_TEA]: 1, [TOTAL]: PRICE + PRICE_OF_EXTRA },
  pictures,
  icons,
})
