import { beforeEach, expect, test } from 'vitest'
import { cdp } from 'vitest/browser'

import type { PackagedWork } from '#work/records.ts'

import work from '../../samples/settings.json'
import { playWork } from '../player/playWork.ts'
import { moveFingerTo, putFingerOn, tap as tapOn } from '../touch.ts'

beforeEach(() => localStorage.clear())

async function openSettings() {
  const { document, log } = await playWork(work as unknown as PackagedWork)
  const element = (id: string) => document.getElementById(id)!
  return {
    element,
    tap: async (id: string) => {
      await tapOn(element(id))
    },
    look: () => ({
      greeting: element('TEXT_WIDGET_greeting').innerText,
      plan: element('TEXT_WIDGET_plan').innerText,
      size: element('TEXT_WIDGET_sample').style.fontSize,
      screen: element('SCREEN_settings').style.backgroundColor,
      head: element('IMAGE_WIDGET_head').style.backgroundColor,
    }),
    log,
  }
}

const FIRST_LOOK = {
  greeting: '你好，小雨',
  plan: '每两小时提醒你喝水',
  size: '18px',
  screen: 'rgb(239, 242, 247)',
  head: 'rgb(79, 131, 227)',
}

test('settings are as they were when the app is opened again, until they are reset', async () => {
  const first = await openSettings()
  await expect.poll(first.look).toEqual(FIRST_LOOK)

  await first.tap('SWITCH_WIDGET_dark')
  await first.tap('SWITCH_WIDGET_reminder')
  await first.tap('NEW_BUTTON_WIDGET_colour2')
  const lift = await putFingerOn(
    first.element('SLIDER_WIDGET_size').querySelector('.slider-handle')!,
  )
  await moveFingerTo(350, 403)
  await lift()
  await first.tap('INPUT_WIDGET_name')
  first.element('INPUT_WIDGET_name').querySelector('input')!.select()
  await cdp().send('Input.insertText', { text: '阿明' })
  const chosen = {
    greeting: '你好，阿明',
    plan: '提醒已关闭，记得喝水',
    size: '30px',
    screen: 'rgb(20, 26, 38)',
    head: 'rgb(229, 138, 78)',
  }
  await expect.poll(first.look).toEqual(chosen)

  const second = await openSettings()
  await expect.poll(second.look).toEqual(chosen)
  await second.tap('NEW_BUTTON_WIDGET_reset')
  await expect.poll(second.look).toEqual(FIRST_LOOK)
  for (const { log } of [first, second]) {
    expect(log.filter(({ type }) => type !== 'log')).toEqual([])
  }
})
