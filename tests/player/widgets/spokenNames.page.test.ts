/*
 * Opens the built player page in Chromium, sends it a work with many kinds of controls and checks
 * how they appear in the accessibility tree. It then walks through the buttons by keyboard, using
 * the switch as a witness: pressing a button flips it, so its state shows how often the press was
 * heard. The page is read from `dist`, which has to be built beforehand.
 */
import { pathToFileURL } from 'node:url'

import { chromium } from 'playwright'
import { expect, onTestFinished, test } from 'vitest'

import { findChromium } from '../../../tools/chromium.js'
import { packagedWork, widgetRecord } from '../openWork.ts'

test('a screen reader tells what each control is, its name and its state', async () => {
  const widgets = [
    widgetRecord({ id: 'SWITCH_WIDGET_1', title: '加冰', attributes: { value: true } }),
    widgetRecord({
      id: 'SLIDER_WIDGET_1',
      title: '糖度',
      attributes: { value: 30, minValue: 0, maxValue: 100, step: 10, disabled: true },
    }),
    widgetRecord({
      id: 'CHECKBOX_WIDGET_1',
      title: '加料',
      attributes: { options: [{ content: '珍珠', isSelected: true }, { content: '椰果' }] },
    }),
    widgetRecord({
      id: 'NEW_BUTTON_WIDGET_1',
      title: '',
      contentTitle: '下单',
      attributes: { backgroundMode: 'IMAGE', textVisible: false, text: '下单' },
    }),
    widgetRecord({
      id: 'NEW_BUTTON_WIDGET_2',
      title: '按钮一',
      attributes: { textVisible: true, text: '取消' },
    }),
    widgetRecord({ id: 'IMAGE_WIDGET_1', title: '女儿' }),
    widgetRecord({ id: 'IMAGE_WIDGET_2', title: '花边' }),
    widgetRecord({ id: 'DATE_PICKER_WIDGET_1', title: '哪天来取' }),
    widgetRecord({ id: 'INPUT_WIDGET_1', attributes: { placeholder: '你的名字' } }),
  ]
  // A text button and a picture share one handler. The second picture gets none and is missing
  // from the expected tree, whereas the first appears there as a button.
  const blockCode = `
    const flip = async () =>
      Tovi.setSwitchWidgetState('SWITCH_WIDGET_1', !Tovi.getSwitchWidgetState('SWITCH_WIDGET_1'))
    Tovi.onWidgetEvent('NEW_BUTTON_WIDGET', 'onButtonPressPress', 'NEW_BUTTON_WIDGET_2', flip)
    Tovi.onWidgetEvent('IMAGE_WIDGET', 'onImagePress', 'IMAGE_WIDGET_1', flip)`
  const work = packagedWork(widgets, { blockCode })
  const browser = await chromium.launch({ executablePath: findChromium() })
  onTestFinished(() => browser.close())
  const page = await browser.newPage()
  await page.goto(pathToFileURL('dist/editor-player.html').href)
  // The work travels as a message, so it has to consist of plain data; program code goes along as
  // text.
  await page.evaluate((options) => window.postMessage({ type: 'run', options }, '/'), work)
  // Posting the message does not wait for the work to be drawn.
  await page.locator('#NEW_BUTTON_WIDGET_2').waitFor()
  // With the focus the field hides its hint.
  await page.locator('#INPUT_WIDGET_1 input').focus()
  // The first button shows no text and has an empty title, yet is called '下单'. The second goes by
  // its visible text '取消' instead of its title, and the input by its placeholder.
  expect(await page.locator('#rootPlayer').ariaSnapshot()).toBe(
    `- switch "加冰" [checked]
- slider "糖度" [disabled]
- group "加料":
  - checkbox "珍珠" [checked]
  - checkbox "椰果"
- button "下单"
- button "取消"
- button "女儿"
- button "哪天来取"
- textbox "你的名字"`,
  )
  expect(await page.getByRole('slider').getAttribute('aria-valuenow')).toBe('30')

  // What a screen reader calls a button is reached and pressed by keys, also when it is a picture.
  await page.getByRole('button', { name: '下单' }).focus()
  // The focus starts on '下单', so one Tab per round reaches these two in this order.
  for (const name of ['取消', '女儿']) {
    const button = page.getByRole('button', { name })
    // The two pictures have to differ, which shows that the focus can be seen on the button.
    const look = await button.screenshot()
    await page.keyboard.press('Tab')
    expect(look.equals(await button.screenshot())).toBe(false)
    for (const key of ['Enter', 'Space']) {
      const isOn = await page.getByRole('switch').isChecked()
      await page.keyboard.down(key)
      // The keyboard repeats a key that is held.
      await page.keyboard.down(key)
      await page.keyboard.up(key)
      // The key went down twice but may count once: a second flip would bring the switch back to
      // where it was, and the check would fail.
      expect(await page.getByRole('switch').isChecked()).toBe(!isOn)
    }
  }
})
