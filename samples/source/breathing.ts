// A circle to breathe with: it grows while you breathe in and shrinks while you breathe out.
import { block, join, type SavedBlock, text } from './savedBlocks.ts'
import { hide, setWidget, show, whenPressed } from './widgetBlocks.ts'
import { button, label } from './widgets.ts'
import { packWork } from './work.ts'

/**
 * These ids tie the widgets declared in the screen to the blocks that act on them, so both sides
 * must use the same constant. The circle is declared as a button, but no press handler is attached
 * to it.
 */
const CIRCLE = 'NEW_BUTTON_WIDGET_circle'
const START = 'NEW_BUTTON_WIDGET_start'
const COUNT = 'NEW_BUTTON_WIDGET_count'

const lake = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 360 640">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#14384A"/><stop offset="1" stop-color="#3E8291"/></linearGradient>
<path d="M0 0h360v640H0z" fill="url(#sky)"/>
<path d="M0 500c60-24 120-24 180 0s120 24 180 0v140H0z" fill="#fff" opacity=".06"/>
<path d="M0 540c60 20 120 20 180 0s120-20 180 0v100H0z" fill="#fff" opacity=".06"/>
</svg>`

/**
 * Reads the variable whenever the surrounding block runs. That is why one constant can serve for
 * width, height and both corners.
 */
const size = block('variables_get', { VAR: 'VARIABLE_大小' })
const change = (VAR: string, METHOD: 'increase' | 'decrease', VALUE: number) =>
  block('variables_change', { VAR, METHOD, VALUE })
const repeat = (TIMES: number, ...steps: SavedBlock[]) =>
  block('loop_finitely', { TIMES, DO: steps })
const wait = (SECONDS: number) => block('sleep', { SECONDS })
const say = (words: string) => setWidget(CIRCLE, 'text', text(words))

/** From the middle, wherever the sides are. */
const corner = (middle: number) =>
  block('math_operation', {
    A: middle,
    OP: 'MINUS',
    B: block('math_operation', { A: size, OP: 'DIVIDE', B: 2 }),
  })
/**
 * The widget is placed by its corner, so changing the width alone would push the circle right and
 * down. Each call moves the corner as well and keeps the middle at (180, 260): size 120 gives 180
 * − 60 = 120 and 260 − 60 = 200, and size 300 gives 30 and 110.
 */
const drawCircle = block('procedures_2_defnoreturn', {
  NAME: '画圆',
  STACK: [
    setWidget(CIRCLE, '__size', size, { PROPERTY_KEY: '__width' }),
    setWidget(CIRCLE, '__size', size, { PROPERTY_KEY: '__height' }),
    setWidget(CIRCLE, '__position', corner(180), { POSITION_TYPE: 'positionX' }),
    setWidget(CIRCLE, '__position', corner(260), { POSITION_TYPE: 'positionY' }),
  ],
})
/**
 * Ninety steps of 2 change the size by 180, so a breath runs from 120 to 300 and back to 120. Both
 * directions must cover the same distance, or the circle would drift in size from breath to
 * breath. The waits alone add up to 1.8 seconds at 0.02 and 3.6 at 0.04.
 */
const breathe = (METHOD: 'increase' | 'decrease', seconds: number) =>
  repeat(
    90,
    change('VARIABLE_大小', METHOD, 2),
    block('procedures_2_callnoreturn', { NAME: '画圆' }),
    wait(seconds),
  )

/**
 * The count goes up once the circle has shrunk again, and this text is set right after.
 */
const breaths = join(text('呼吸了 '), block('variables_get', { VAR: 'VARIABLE_次数' }), text(' 次'))

/**
 * The starting size of 120 and the circle's place at (120, 200) are exactly what the drawing
 * procedure computes for 120, so the first step does not jump. The start button is hidden for the
 * whole session, which keeps a second press from running a second loop on the same size variable.
 */
export const breathing = packWork({
  id: '1002',
  variables: { VARIABLE_大小: 120, VARIABLE_次数: 0 },
  pictures: { '湖水.svg': lake },
  screens: [
    {
      id: 'SCREEN_breathing',
      title: '深呼吸',
      backgroundColor: '#14384AFF',
      backgroundImage: '湖水.svg',
      widgets: [
        button(CIRCLE, {
          title: '圆',
          at: [120, 200],
          size: [120, 120],
          text: '准备好了吗',
          textColor: '#14384AFF',
          maxFontSize: 18,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#9AD9DCFF',
        }),
        label(COUNT, {
          title: '次数',
          at: [80, 470],
          size: [200, 40],
          text: '慢慢地，呼吸三次',
          textColor: '#D5EEF0FF',
          maxFontSize: 16,
        }),
        button(START, {
          title: '开始',
          at: [100, 530],
          size: [160, 48],
          text: '开始',
          textColor: '#14384AFF',
          maxFontSize: 18,
          templateMode: 'CIRCLE_FILL',
          backgroundColor: '#FFFFFFFF',
        }),
      ],
      blocks: [
        drawCircle,
        whenPressed(
          START,
          hide(START),
          repeat(
            3,
            say('吸气'),
            breathe('increase', 0.02),
            say('停一停'),
            wait(1),
            say('呼气'),
            breathe('decrease', 0.04),
            change('VARIABLE_次数', 'increase', 1),
            setWidget(COUNT, 'text', breaths),
          ),
          say('真舒服'),
          show(START),
        ),
      ],
    },
  ],
})
