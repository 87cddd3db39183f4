/*
 * Slides handles by touch and checks the printed events, the handle's place and whether the page
 * scrolls. `playSlider` puts the slider at x = 50 and y = 100, prints each slide event and returns
 * the handle with a function that measures its middle. Most tests put a finger down, move it and
 * lift it, polling in between because the program's output may lag behind the touch. The last test
 * works on the touch listeners directly, without playing a work.
 */
import { expect, test, vi } from 'vitest'

import { holdPageWhileSliding, listenToHandle } from '#player/widgets/slider/sliderDrag.ts'
import type { WidgetAttributes } from '#work/records.ts'

import { cancelTouch, moveFingerTo, putFingerOn } from '../../touch.ts'
import { packagedWork, screenRecord, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const ID = 'SLIDER_WIDGET_1'

async function playSlider(attributes: WidgetAttributes = {}, blockCode = '') {
  const slider = widgetRecord({
    id: ID,
    position: { x: 50, y: 100 },
    size: attributes.direction ? { width: 20, height: 200 } : { width: 200, height: 20 },
    attributes: { value: 0, minValue: 0, maxValue: 100, step: 10, ...attributes },
  })
  const played = await playWork(
    packagedWork([slider], {
      screenList: [
        screenRecord({ id: 'SCREEN_1', widgetIds: [ID] }),
        screenRecord({ id: 'SCREEN_2' }),
      ],
      blockCode: `
        for (const name of ['StartToSlide', 'Change', 'EndToSlide']) {
          Tovi['argsOnSliderWidget' + name]('${ID}', async (value) => {
            Tovi.consoleLog('', '', name, value)
          })
        }
        ${blockCode}`,
    }),
  )
  const root = played.document.getElementById(ID)!
  const handle = root.querySelector('.slider-handle')!
  const middle = () => {
    const { left, top, width, height } = handle.getBoundingClientRect()
    return { x: Math.round(left + width / 2), y: Math.round(top + height / 2) }
  }
  return { ...played, handle, middle }
}

test('the handle follows the finger from step to step, and every move is told', async () => {
  const { handle, middle, printed } = await playSlider()
  const lift = await putFingerOn(handle)
  const told = ['StartToSlide 0']
  // Offset 47 is 23.5 on the scale and goes to 20, which puts the handle at 50 + 40 = 90. 98 leads
  // to the same value and is told again. The finger's height of 300 has no influence: the handle
  // stays at y 110.
  for (const [x, handleX, value] of [
    [97, 90, 20],
    [98, 90, 20],
    [300, 250, 100],
  ] as const) {
    await moveFingerTo(x, 300)
    told.push(`Change ${value}`)
    await expect.poll(printed).toEqual(told)
    expect(middle()).toEqual({ x: handleX, y: 110 })
  }
  await lift()
  await expect.poll(printed).toEqual([...told, 'EndToSlide 100'])
})

test('two sliders follow a finger each', async () => {
  const sliders = [100, 300].map((y, index) =>
    widgetRecord({
      id: `SLIDER_WIDGET_${index}`,
      position: { x: 50, y },
      size: { width: 200, height: 20 },
      attributes: { value: 0, minValue: 0, maxValue: 100, step: 10 },
    }),
  )
  const { document, printed } = await playWork(
    packagedWork(sliders, {
      blockCode: `for (const id of ['SLIDER_WIDGET_0', 'SLIDER_WIDGET_1']) {
        Tovi.argsOnSliderWidgetEndToSlide(id, async (value) => Tovi.consoleLog('', '', value))
      }`,
    }),
  )
  const handles = [...document.querySelectorAll('.slider-handle')]
  // Both fingers are down before either moves; their numbers keep them apart.
  const lifts = [await putFingerOn(handles[0]!, 0), await putFingerOn(handles[1]!, 1)]
  // Both at once: the page hears of them in one event.
  await Promise.all([moveFingerTo(90, 110, 0), moveFingerTo(210, 310, 1)])
  // The lifts come in turn, so the first slider prints first: 40 of 200 pixels give 20, and 160
  // give 80.
  for (const lift of lifts) await lift()
  await expect.poll(printed).toEqual(['20', '80'])
})

test('the page stays where it is while a finger slides upwards', async () => {
  const { window, handle, middle } = await playSlider({ direction: 'VERTICAL', value: 50 })
  // A low display: the page is longer than it.
  ;(window.frameElement as HTMLElement).style.height = '400px'
  const lift = await putFingerOn(handle)
  // The finger moves up in small steps to 100, the top end of the bar, where the handle's middle
  // has to follow.
  for (let y = 190; y >= 100; y -= 10) await moveFingerTo(60, y)
  await lift()
  await expect.poll(middle).toEqual({ x: 60, y: 100 })
  expect(window.scrollY).toBe(0)
})

test('a program that holds the value back holds the handle too', async () => {
  const { handle, middle, printed } = await playSlider(
    { value: 50 },
    `Tovi.argsOnSliderWidgetChange('${ID}', async (value) => {
      if (value > 50) Tovi.setSliderWidgetValue('${ID}', 50, false)
    })`,
  )
  const lift = await putFingerOn(handle)
  // 180 of 200 pixels give 90. The handler sets the value back to 50, so the handle stays in the
  // middle of the bar at 50 + 100 = 150, although the finger is at 230.
  await moveFingerTo(230, 110)
  await expect.poll(printed).toContain('Change 90')
  expect(middle().x).toBe(150)
  await lift()
})

test.each([
  ['the phone takes the touch away', '', cancelTouch],
  [
    'the handle has left the page',
    `Tovi.argsOnSliderWidgetStartToSlide('${ID}', async () => Tovi.navigateToScreen('SCREEN_2'))`,
    undefined,
  ],
])('a slide ends although %s', async (_, blockCode, end) => {
  const { handle, printed } = await playSlider({}, blockCode)
  const lift = await putFingerOn(handle)
  await expect.poll(printed).toEqual(['StartToSlide 0'])
  // The handle leaves the page just in the case whose program navigates away. Waiting for that
  // makes sure the finger is lifted after the handle has gone.
  await expect.poll(() => handle.isConnected).toBe(!blockCode)
  // Without an `end` of its own the case ends with a normal lift.
  await (end ?? lift)()
  await expect.poll(printed).toEqual(['StartToSlide 0', 'EndToSlide 0'])
})

test('a disabled slider stays silent', async () => {
  const { handle, middle, log, document } = await playSlider({ disabled: true })
  // The listener is set before the finger goes down. Waiting for the touch to end shows that it
  // reached the page, so the empty log means it was ignored.
  const hasEnded = new Promise((done) => document.addEventListener('touchend', done))
  const lift = await putFingerOn(handle)
  await moveFingerTo(150, 110)
  await lift()
  await hasEnded
  expect(middle().x).toBe(50)
  expect(log).toEqual([])
})

test("the QQ app's browser scrolls only while no handle is held", async () => {
  // The user agent is changed before `holdPageWhileSliding` is called.
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue(`${navigator.userAgent} QQ/9.0`)
  holdPageWhileSliding()
  const handle = document.body.appendChild(document.createElement('div'))
  listenToHandle(handle, { id: ID, element: handle, setPressed() {} })
  // `dispatchEvent` returns false once a listener has called `preventDefault`, which works on
  // cancelable events only. For a touchmove, true therefore means that the page may scroll.
  const send = (type: string) =>
    handle.dispatchEvent(new TouchEvent(type, { bubbles: true, cancelable: true }))
  const mayScroll = () => send('touchmove')
  expect(mayScroll()).toBe(true)
  send('touchstart')
  expect(mayScroll()).toBe(false)
  // A cancelled touch lets go of the handle just as a lifted finger would.
  send('touchcancel')
  expect(mayScroll()).toBe(true)
})
