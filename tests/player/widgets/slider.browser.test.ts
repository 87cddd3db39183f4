/*
 * Drags a slider in a computer's browser, once by mouse and once by finger, and compares the
 * events its program prints. `playSlider` places a bar 200 pixels wide at x = 50 with values from
 * 0 to 100 in steps of 10, so each step covers 20 pixels.
 */
import { expect, test } from 'vitest'

import { pressMouseOn, sendMouse } from '../../mouse.ts'
import { moveFingerTo, putFingerOn, tap } from '../../touch.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

async function playSlider() {
  const id = 'SLIDER_WIDGET_1'
  const slider = widgetRecord({
    id,
    position: { x: 50, y: 100 },
    size: { width: 200, height: 20 },
    attributes: { value: 0, minValue: 0, maxValue: 100, step: 10 },
  })
  const { printed, document } = await playWork(
    packagedWork([slider], {
      blockCode: `for (const name of ['StartToSlide', 'Change', 'EndToSlide']) {
        Tovi['argsOnSliderWidget' + name]('${id}', async (value) => {
          Tovi.consoleLog('', '', name, value)
        })
      }`,
    }),
  )
  return { printed, handle: document.querySelector('.slider-handle')! }
}

test('the mouse drags the handle beyond the slider, and only new values are told', async () => {
  const { printed, handle } = await playSlider()
  const release = await pressMouseOn(handle)
  const moveTo = (x: number) => sendMouse('mouseMoved', x, 300)
  // 97 lies 47 pixels along the bar, which is 23.5 and goes to 20. 98 gives 20 again and is not
  // told; 340 lies past the end and gives 100.
  await moveTo(97)
  await expect.poll(printed).toEqual(['StartToSlide 0', 'Change 20'])
  await moveTo(98)
  await moveTo(340)
  await release()
  // Waits for the last event first; the full list can then be compared once.
  await expect.poll(printed).toContain('EndToSlide 100')
  expect(printed()).toEqual(['StartToSlide 0', 'Change 20', 'Change 100', 'EndToSlide 100'])
})

test('a finger slides in tablets, too, whose browsers call themselves those of computers', async () => {
  const { printed, handle } = await playSlider()
  const lift = await putFingerOn(handle)
  await moveFingerTo(97, 110)
  await lift()
  // A tap, which the browser also tells by mouse events.
  await tap(handle)
  // The tap adds one start and one end at 20. If its mouse events counted as well, a second pair
  // would follow.
  const slides = [
    'StartToSlide 0',
    'Change 20',
    'EndToSlide 20',
    'StartToSlide 20',
    'EndToSlide 20',
  ]
  await expect.poll(printed).toEqual(slides)
})
