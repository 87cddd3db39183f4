import { expect, test } from 'vitest'

import { pressMouseOn, sendMouse } from '../../mouse.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const telling = `const telling = (name) => async () => Tovi.consoleLog('', '', name)`

test('a button that the mouse slides off is let go, and nothing else is pressed', async () => {
  const id = 'BUTTON_WIDGET_1'
  const { document, printed } = await playWork(
    packagedWork([widgetRecord({ id })], {
      blockCode: `${telling}
        for (const press of ['PressIn', 'PressOut', 'Press']) {
          Tovi['onButton' + press]('${id}', telling(press))
          Tovi['argsOnScreen' + press]('SCREEN_1', telling('screen ' + press))
        }`,
    }),
  )
  await pressMouseOn(document.getElementById(id)!)
  await sendMouse('mouseMoved', 200, 200)
  await sendMouse('mouseReleased', 200, 200)
  await pressMouseOn(document.getElementById('SCREEN_1')!, { x: 200, y: 200 })
  await expect.poll(printed).toEqual(['PressIn', 'PressOut', 'screen PressIn'])
})

test('the mouse lets go over a web page, too', async () => {
  const id = 'SLIDER_WIDGET_1'
  const attributes = { value: 0, minValue: 0, maxValue: 100, step: 10 }
  const { document, printed } = await playWork(
    packagedWork([widgetRecord({ id, size: { width: 200, height: 20 }, attributes })], {
      blockCode: `${telling}
        Tovi.argsOnSliderWidgetEndToSlide('${id}', telling('end'))`,
    }),
  )
  const page = document.body.appendChild(document.createElement('iframe'))
  page.style.cssText = 'position: fixed; top: 300px; left: 0; z-index: 20'
  await pressMouseOn(document.querySelector('.slider-handle')!)
  await sendMouse('mouseMoved', 100, 350)
  await sendMouse('mouseReleased', 100, 350)
  await sendMouse('mouseMoved', 100, 200, { button: 'none' })
  await expect.poll(printed).toEqual(['end'])
})

test('a button that jumps away while the mouse presses it has been hit', async () => {
  const id = 'BUTTON_WIDGET_1'
  const { document, printed } = await playWork(
    packagedWork([widgetRecord({ id })], {
      blockCode: `${telling}
        Tovi.onButtonPressIn('${id}', async () => Tovi.setWidgetPositionX('${id}', 250))
        Tovi.onButtonPress('${id}', telling('hit'))`,
    }),
  )
  const button = document.getElementById(id)!
  const release = await pressMouseOn(button)
  await expect.poll(() => button.getBoundingClientRect().x).toBeGreaterThan(200)
  await release()
  await expect.poll(printed).toEqual(['hit'])
})

test('a button that its program hides while the mouse presses it takes no click', async () => {
  const id = 'BUTTON_WIDGET_1'
  const { document, printed } = await playWork(
    packagedWork([widgetRecord({ id })], {
      blockCode: `${telling}
        Tovi.onButtonPressIn('${id}', async () => Tovi.setWidgetVisible('${id}', false))
        Tovi.onButtonPress('${id}', telling('hit'))
        Tovi.argsOnScreenPress('SCREEN_1', telling('screen'))`,
    }),
  )
  const button = document.getElementById(id)!
  const release = await pressMouseOn(button)
  await expect.poll(() => getComputedStyle(button).visibility).toBe('hidden')
  await release()
  await (
    await pressMouseOn(document.getElementById('SCREEN_1')!, { x: 200, y: 200 })
  )()
  await expect.poll(printed).toEqual(['screen'])
})

test('a button follows the mouse that holds the bare screen', async () => {
  const id = 'BUTTON_WIDGET_1'
  const { document } = await playWork(
    packagedWork([widgetRecord({ id })], {
      blockCode: `Tovi.argsOnScreenPressHold('SCREEN_1', async (x, y) => {
        Tovi.setWidgetPositionX('${id}', x - 20)
        Tovi.setWidgetPositionY('${id}', y - 20)
      })`,
    }),
  )
  const button = document.getElementById(id)!
  const release = await pressMouseOn(document.getElementById('SCREEN_1')!, { x: 200, y: 200 })
  for (const x of [210, 215, 220]) {
    await sendMouse('mouseMoved', x, 200)
    await expect.poll(() => button.getBoundingClientRect().x).toBe(x - 20)
  }
  await release()
})
