// Twelve brushes move like the pictures in a kaleidoscope: what the finger draws becomes a flower.
import {
  type Block,
  both,
  calculate,
  callProcedure,
  compare,
  hide,
  increase,
  type Input,
  lengthOf,
  openScreen,
  parameter,
  procedure,
  procedureWith,
  randomInteger,
  repeatWhile,
  setPicture,
  setVariable,
  setX,
  show,
  variable,
  when,
  whenPressed,
  whenScreenOpens,
  whenSlid,
  whenWidget,
} from '../blocks.ts'
import {
  clearDrawing,
  colour,
  face,
  moveForward,
  moveTo,
  penDown,
  penUp,
  pictureOf,
  say,
  setCanvasPicture,
  setPenColour,
  setPenSize,
  turn,
  whenCanvasPressed,
  whenCanvasReleased,
  whileCanvasPressed,
} from '../stageBlocks.ts'
import { brush, button, canvas, card, iconButton, picture, slider } from '../widgets.ts'
import { packWork } from '../work.ts'
import { icons, pictures } from './pictures.ts'

/**
 * Passed to each canvas block below, so drawing, clearing and hanging concern the same canvas.
 */
const CANVAS = 'CANVAS_WIDGET_mirrors'
const MARK = 'IMAGE_WIDGET_mark'
const NIGHT = '#1B1640FF'

/**
 * 自己画 is 0 when the finger has control and counts up from 1 while the brushes draw by themselves;
 * setting it to 0 ends that loop. 墙上1 holds the newest hung picture and 墙上4 the oldest, with an
 * empty text for a free place. 画了一半 is what the drawing screen puts back when it opens. The hue
 * limits start as those of the first paint, where the mark stands too.
 */
const variables = {
  VARIABLE_色相: 0,
  VARIABLE_色步: 2,
  VARIABLE_最低色: 0,
  VARIABLE_最高色: 360,
  VARIABLE_颜色: '#FF4D4DFF',
  VARIABLE_自己画: 0,
  VARIABLE_转弯: 0,
  VARIABLE_越转越多: 0,
  VARIABLE_步子: 0,
  VARIABLE_墙上1: '',
  VARIABLE_墙上2: '',
  VARIABLE_墙上3: '',
  VARIABLE_墙上4: '',
  VARIABLE_画了一半: '',
}

/**
 * Typed by the keys of variables, so a misspelt name fails to compile. The wall places are
 * numbered at run time and go through setVariable and variable directly.
 */
const change = (name: keyof typeof variables, to: Input) => setVariable(name, to)
const read = (name: keyof typeof variables) => variable(name)

/** Six stand around the middle, each beside its mirrored twin. */
const brushes = [0, 60, 120, 180, 240, 300].flatMap((angle) =>
  [1, -1].map((side) => ({ id: `BRUSH_WIDGET_${angle}${side > 0 ? '左' : '右'}`, angle, side })),
)
/**
 * One brush does the talking, or a hint would appear twelve times. Its id has to be one that
 * brushes builds.
 */
const SPEAKER = 'BRUSH_WIDGET_0左'
/**
 * Gives one block per brush, to be spread into a list of steps.
 */
const withAll = (block: (brushId: string) => Block) => brushes.map(({ id }) => block(id))

type Place = [x: Input, y: Input]

/**
 * Builds a block that multiplies when the procedure runs, not a number now. The name must be a
 * parameter of the procedure it is used in.
 */
const times = (name: string, factor: number) => calculate(parameter(name), 'MULTIPLY', factor)
/**
 * Negating 竖 gives the mirrored twin, and negating both coordinates gives the brush half a turn
 * away.
 */
const minus = (name: string) => calculate(0, 'MINUS', parameter(name))

/** Where each brush is when the first of them stands at 横, 竖. A turn by 60 degrees gives the others. */
const places: Place[] = [
  [parameter('横'), parameter('竖')],
  [parameter('横'), minus('竖')],
  [parameter('左横'), parameter('左竖')],
  [parameter('右横'), parameter('右竖')],
  [minus('右横'), parameter('右竖')],
  [minus('左横'), parameter('左竖')],
  [minus('横'), minus('竖')],
  [minus('横'), parameter('竖')],
  [minus('左横'), minus('左竖')],
  [minus('右横'), minus('右竖')],
  [parameter('右横'), minus('右竖')],
  [parameter('左横'), minus('左竖')],
]

/**
 * from and to are the hues between which the colour swings. With 冰雪 it climbs from 178 in steps of
 * 2 to 232, where the step becomes −2, and at 178 it turns again. The name is also part of the
 * widget id and of the picture's file name, so the three must change together.
 */
const paints = [
  { name: '彩虹', from: 0, to: 360 },
  { name: '冰雪', from: 178, to: 232 },
  { name: '火焰', from: 0, to: 52 },
  { name: '樱花', from: 285, to: 345 },
]
/**
 * Gives 26, 92, 158 and 224. The mark is 12 wide and stands 20 further right, which centres it
 * under a swatch of 52.
 */
const paintX = (index: number) => 26 + 66 * index

/** How brushes draw by themselves: the first turn, what comes on top with each step, its length. */
const dances = [
  [3, 0.1, 14],
  [5, 0.3, 20],
  [0, 1, 28],
  [2, 9, 42],
] as const

/**
 * 到 works out the products, 转开 adds them up and 摆好 moves the brushes, so parameters carry the
 * results and each product is calculated once for all twelve. 0.5 and 0.866 are cosine and sine of
 * 60 degrees: from 100, 20 come 左 at 32.68, 96.6 and 右 at 67.32, 76.6. places must keep the order
 * of brushes, as they are paired by index. 开一朵花 lifts the pens before going to the middle, or the
 * way there would be drawn. Counting from 1 to 160 it takes 159 steps, and twins turn by opposite
 * angles to stay mirrored.
 */
const procedures = [
  procedureWith(
    '到',
    ['横', '竖'],
    callProcedure(
      '转开',
      parameter('横'),
      parameter('竖'),
      times('横', 0.5),
      times('横', 0.866),
      times('竖', 0.5),
      times('竖', 0.866),
    ),
  ),
  procedureWith(
    '转开',
    ['横', '竖', '半横', '大半横', '半竖', '大半竖'],
    callProcedure(
      '摆好',
      parameter('横'),
      parameter('竖'),
      calculate(parameter('半横'), 'MINUS', parameter('大半竖')),
      calculate(parameter('大半横'), 'ADD', parameter('半竖')),
      calculate(parameter('半横'), 'ADD', parameter('大半竖')),
      calculate(parameter('大半横'), 'MINUS', parameter('半竖')),
    ),
  ),
  procedureWith(
    '摆好',
    ['横', '竖', '左横', '左竖', '右横', '右竖'],
    ...brushes.map(({ id }, index) => moveTo(id, ...places[index]!)),
  ),
  procedure(
    '换颜色',
    increase('VARIABLE_色相', read('VARIABLE_色步')),
    when(compare(read('VARIABLE_色相'), 'GTE', read('VARIABLE_最高色')), [
      change('VARIABLE_色步', -2),
    ]),
    when(compare(read('VARIABLE_色相'), 'LTE', read('VARIABLE_最低色')), [
      change('VARIABLE_色步', 2),
    ]),
    change('VARIABLE_颜色', colour(read('VARIABLE_色相'), 70, 100)),
    ...withAll((id) => setPenColour(id, read('VARIABLE_颜色'))),
  ),
  procedureWith(
    '选一支舞',
    ['哪支'],
    ...dances.map(([first, more, step], index) =>
      when(compare(parameter('哪支'), 'EQ', index + 1), [
        change('VARIABLE_转弯', first),
        change('VARIABLE_越转越多', more),
        change('VARIABLE_步子', step),
      ]),
    ),
  ),
  procedure(
    '开一朵花',
    ...withAll(penUp),
    callProcedure('到', 0, 0),
    ...brushes.map(({ id, angle }) => face(id, angle)),
    ...withAll(penDown),
    repeatWhile(
      both(compare(read('VARIABLE_自己画'), 'GT', 0), compare(read('VARIABLE_自己画'), 'LT', 160)),
      increase('VARIABLE_自己画'),
      callProcedure('换颜色'),
      ...brushes.flatMap(({ id, side }) => [
        turn(id, calculate(read('VARIABLE_转弯'), 'MULTIPLY', side)),
        moveForward(id, read('VARIABLE_步子')),
      ]),
      increase('VARIABLE_转弯', read('VARIABLE_越转越多')),
    ),
  ),
]

/**
 * A press stops the self-drawing and moves the brushes with lifted pens, so no line joins the last
 * stroke to the new one. Hanging shifts the wall from the back, 3 to 4, 2 to 3, 1 to 2; the other
 * way round the newest picture would fill every place. The new one is also kept in 画了一半 before the
 * wall opens, so that drawing can go on from it. Wiping empties that text as well, or the old
 * picture would return the next time this screen opens. The slider starts at 6, the pen size the
 * brushes are made with.
 */
const drawing = {
  id: 'SCREEN_drawing',
  title: '万花镜',
  backgroundColor: '#2C2360FF',
  widgets: [
    ...canvas(CANVAS, {
      title: '镜子',
      at: [0, 0],
      size: [360, 470],
      backgroundColor: NIGHT,
      children: brushes.map(({ id }) => brush(id, { title: '画笔', at: [0, 0], penSize: 6 })),
    }),
    card(MARK, { title: '选中', at: [paintX(0) + 20, 541], size: [12, 12], borderRadius: 6 }),
    ...paints.map(({ name }, index) =>
      picture(`IMAGE_WIDGET_${name}`, {
        title: name,
        at: [paintX(index), 484],
        size: [52, 52],
        fileId: `${name}.svg`,
      }),
    ),
    iconButton('BUTTON_WIDGET_clear', {
      title: '擦掉',
      at: [290, 484],
      size: [56, 56],
      color: '#6B5FC7FF',
      iconId: 'ICON_eraser',
    }),
    slider('SLIDER_WIDGET_size', {
      title: '粗细',
      at: [28, 588],
      size: [150, 20],
      value: 6,
      minValue: 2,
      maxValue: 24,
      color: '#FFC93CFF',
    }),
    iconButton('BUTTON_WIDGET_dance', {
      title: '自己开花',
      at: [216, 568],
      size: [56, 56],
      color: '#FF5D8FFF',
      iconId: 'ICON_wand',
    }),
    iconButton('BUTTON_WIDGET_hang', {
      title: '挂起来',
      at: [290, 568],
      size: [56, 56],
      color: '#2FB38FFF',
      iconId: 'ICON_frame',
    }),
  ],
  procedures,
  events: [
    // What was drawn before a look at the wall.
    whenScreenOpens(
      setCanvasPicture(CANVAS, read('VARIABLE_画了一半')),
      when(compare(lengthOf(read('VARIABLE_画了一半')), 'EQ', 0), [
        say(SPEAKER, '按住，慢慢画', 5),
      ]),
    ),
    whenCanvasPressed(CANVAS, (x, y) => [
      say(SPEAKER, '', 0),
      change('VARIABLE_自己画', 0),
      ...withAll(penUp),
      callProcedure('到', x, y),
      ...withAll(penDown),
    ]),
    whileCanvasPressed(CANVAS, (x, y) => [callProcedure('换颜色'), callProcedure('到', x, y)]),
    whenCanvasReleased(CANVAS, ...withAll(penUp)),
    ...paints.map(({ name, from, to }, index) =>
      whenWidget(
        'IMAGE_WIDGET',
        'onImagePress',
        `IMAGE_WIDGET_${name}`,
        setX(MARK, paintX(index) + 20),
        change('VARIABLE_最低色', from),
        change('VARIABLE_最高色', to),
        change('VARIABLE_色相', from),
      ),
    ),
    whenSlid('SLIDER_WIDGET_size', (size) => withAll((id) => setPenSize(id, size))),
    whenPressed(
      'BUTTON_WIDGET_clear',
      change('VARIABLE_自己画', 0),
      change('VARIABLE_画了一半', ''),
      setCanvasPicture(CANVAS, ''),
      clearDrawing(CANVAS),
    ),
    whenPressed(
      'BUTTON_WIDGET_dance',
      say(SPEAKER, '', 0),
      change('VARIABLE_自己画', 1),
      callProcedure('选一支舞', randomInteger(1, dances.length)),
      callProcedure('开一朵花'),
      ...withAll(penUp),
    ),
    whenPressed(
      'BUTTON_WIDGET_hang',
      change('VARIABLE_自己画', 0),
      ...[4, 3, 2].map((place) =>
        setVariable(`VARIABLE_墙上${place}`, variable(`VARIABLE_墙上${place - 1}`)),
      ),
      change('VARIABLE_墙上1', pictureOf(CANVAS)),
      change('VARIABLE_画了一半', read('VARIABLE_墙上1')),
      openScreen('SCREEN_wall'),
    ),
  ],
}

/**
 * Odd places stand on the left, even ones on the right, and the first two on top: place 3 is at
 * 24, 278.
 */
const frames = [1, 2, 3, 4].map((place) => ({
  place,
  id: `IMAGE_WIDGET_picture${place}`,
  frame: `IMAGE_WIDGET_frame${place}`,
  x: place % 2 ? 24 : 190,
  y: place < 3 ? 40 : 278,
}))

/**
 * Each opening goes through the four places again and hides picture and frame where nothing hangs.
 * A picture sits 8 inside its frame on every side, 146 − 16 = 130 by 186 − 16 = 170. Both buttons
 * lead back to drawing, but 画新的 first empties 画了一半, since the drawing screen reads it as it opens.
 */
const wall = {
  id: 'SCREEN_wall',
  title: '画墙',
  backgroundImage: '墙.svg',
  widgets: [
    ...frames.flatMap(({ place, id, frame, x, y }) => [
      card(frame, { title: `画框${place}`, at: [x, y], size: [146, 186], borderRadius: 6 }),
      picture(id, {
        title: `画${place}`,
        at: [x + 8, y + 8],
        size: [130, 170],
        resizeMode: 'cover',
      }),
    ]),
    button('NEW_BUTTON_WIDGET_on', {
      title: '接着画',
      at: [24, 574],
      size: [150, 46],
      text: '接着画',
      textColor: '#FFFFFFFF',
      maxFontSize: 17,
      templateMode: 'CIRCLE_FILL',
      backgroundColor: '#2FB38FFF',
    }),
    button('NEW_BUTTON_WIDGET_new', {
      title: '画新的',
      at: [186, 574],
      size: [150, 46],
      text: '画新的',
      textColor: '#FFFFFFFF',
      maxFontSize: 17,
      templateMode: 'CIRCLE_FILL',
      backgroundColor: '#FF5D8FFF',
    }),
  ],
  events: [
    whenScreenOpens(
      ...frames.map(({ place, id, frame }) =>
        when(
          compare(lengthOf(variable(`VARIABLE_墙上${place}`)), 'GT', 0),
          [setPicture(id, variable(`VARIABLE_墙上${place}`)), show(id), show(frame)],
          [hide(id), hide(frame)],
        ),
      ),
    ),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_on',
      openScreen('SCREEN_drawing'),
    ),
    whenWidget(
      'NEW_BUTTON_WIDGET',
      'onButtonPressPress',
      'NEW_BUTTON_WIDGET_new',
      change('VARIABLE_画了一半', ''),
      openScreen('SCREEN_drawing'),
    ),
  ],
}

/**
 * Both screens share these variables, which is how a picture gets from the canvas to the wall.
 * Keys of pictures and icons are the names that fileId, backgroundImage and iconId refer to.
 */
export const kaleidoscope = packWork({
  id: '1022',
  variables,
  pictures,
  icons,
  screens: [drawing, wall],
})
