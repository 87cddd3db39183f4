// Linux counts as a phone without the shell: its browser has links to the phone's own apps.
import { expect, test, vi } from 'vitest'

import '#player/player.css'

import { openWorkWithInstances } from '../deviceWidgets.ts'
import { runProgram, watchLog, widgetRecord } from '../openWork.ts'

const dialer = widgetRecord({ id: 'PHONE_DIALER_WIDGET_1', attributes: { phoneNumber: '10086' } })
const messenger = widgetRecord({
  id: 'SMS_SERVICE_WIDGET_1',
  attributes: { phoneNumber: '10086', smsContent: '100% a&b#c\n你好' },
})
openWorkWithInstances([dialer, messenger])

test.each([
  [dialer.id, 'callNumber', 'tel:10086'],
  [dialer.id, 'dialNumber', 'tel:10086'],
  [messenger.id, 'sendSms', 'sms:10086?body=100%25 a%26b%23c%0A你好'],
  [messenger.id, 'openSms', 'sms:10086?body=100%25 a%26b%23c%0A你好'],
])('%s: %s opens the link %s', async (id, method, link) => {
  const opened: string[] = []
  const { navigation } = window as unknown as { navigation: EventTarget }
  navigation.addEventListener(
    'navigate',
    (event) => {
      opened.push((event as Event & { destination: { url: string } }).destination.url)
      event.preventDefault()
    },
    { once: true },
  )
  await runProgram(`return Tovi.callMethod('${id}', '${method}')`)
  expect(opened).toEqual([new URL(link).href])
})

test('a refused brightness changes nothing; an accepted one darkens the page', async () => {
  const log = watchLog()
  const mask = document.createElement('div')
  mask.id = 'toviScreenMask'
  const set = async (value: string) => {
    await runProgram(`Tovi.brightness.setBrightness(${value})`)
    // The page draws its mask after the program's start.
    document.body.append(mask)
    return [
      getComputedStyle(mask).opacity,
      await runProgram('return Tovi.brightness.getBrightness()'),
    ]
  }
  expect(await set('50')).toEqual(['0.3', 50])
  for (const refused of ['150', '-1', '"20"']) expect(await set(refused)).toEqual(['0.3', 50])
  expect(log.map(({ message }) => message)).toEqual([
    '%{TOVI_player/brightnessLessThan}',
    '%{TOVI_player/brightnessGreaterThan}',
    '%{TOVI_player/brightnessTypeError}',
  ])
  expect(await set('0')).toEqual(['0.6', 0])
})

test('vibration is told to the page around the player, too', async () => {
  const vibrate = vi.spyOn(navigator, 'vibrate').mockReturnValue(true)
  const post = vi.spyOn(window, 'postMessage')
  runProgram('Tovi.startDeviceVibrating(500); Tovi.stopDeviceVibrating()')
  expect(post.mock.calls.map(([message]) => message)).toEqual([
    { type: 'DEVICE_VIBRATE', data: { duration: 500 } },
    { type: 'DEVICE_NOT_VIBRATE' },
  ])
  expect(vibrate.mock.calls).toEqual([[500], [0]])
})
