import { expect, onTestFinished, test } from 'vitest'

import type * as Tovi from '#player/operations.ts'

import { tap, writeInto } from '../../touch.ts'
import { packagedWork, widgetRecord } from '../openWork.ts'
import { DESKTOP, playWork } from '../playWork.ts'

const widget = (type: string) =>
  widgetRecord({
    id: `${type}_1`,
    type,
    visible: false,
    attributes: { phoneNumber: '10086', smsContent: '你好' },
  })

/** Plays a work whose program prints the events of its widgets. */
async function playPhone() {
  const told: unknown[] = []
  const listen = ({ data }: MessageEvent) => {
    if (data.type === 'TO_EMULATOR') told.push(data.data.phoneCallInfo)
  }
  window.addEventListener('message', listen)
  onTestFinished(() => window.removeEventListener('message', listen))

  const widgets = ['PHONE_DIALER_WIDGET', 'CONTACT_PICKER_WIDGET', 'SMS_SERVICE_WIDGET'].map(widget)
  const played = await playWork(
    packagedWork(widgets, {
      shouldOpenEmulator: true,
      blockCode: `
        const events = {
          PHONE_DIALER_WIDGET:
            ['onReceivePhoneCall', 'onConnectReceivePhoneCall', 'onPhoneCallStart', 'onPhoneCallEnd'],
          CONTACT_PICKER_WIDGET: ['onContactPickerSelected'],
          SMS_SERVICE_WIDGET: ['onSendSmsSuccess', 'onReceiveSms'],
        }
        for (const type in events) for (const event of events[type]) {
          Tovi.onWidgetEvent(type, event, type + '_1', async (...values) => {
            Tovi.consoleLog('SCREEN_1', 'b', event, ...values)
          })
        }
        window.Tovi = Tovi`,
    }),
    { userAgent: DESKTOP },
  )
  // The pages load after the work's first screen.
  await expect.poll(() => played.document.querySelector('.emulator-call')).toBeTruthy()
  const operations = (played.window as unknown as { Tovi: typeof Tovi }).Tovi
  return {
    ...played,
    operations,
    /** What the player has told the page around it about calls. */
    told,
    tell: (data: object) => played.window.postMessage({ type: 'EMULATOR', data }, '/'),
    call: (type: string, method: string) => operations.callMethod(`${type}_1`, method),
    get: (type: string, property: string) => operations.getProperty(`${type}_1`, property),
    press: (selector: string) => tap(played.document.querySelector(selector)!),
    textOf: (selector: string) => played.document.querySelector(selector)?.textContent,
  }
}

test('the user dials a number, and hangs up', async () => {
  const phone = await playPhone()
  await phone.call('PHONE_DIALER_WIDGET', 'dialNumber')
  await phone.press('.emulator-delete-key')
  await phone.press('.emulator-keys button:nth-child(9)')
  await expect.poll(() => phone.textOf('.emulator-dial-pad output')).toBe('10089')
  await phone.press('.emulator-keys .emulator-call-key')
  await expect.poll(() => phone.textOf('.emulator-call')).toBe('10089正在呼叫...挂断')
  await phone.press('.emulator-call menu button')
  await expect.poll(phone.printed).toEqual(['onPhoneCallStart', 'onPhoneCallEnd 3'])
  expect(phone.told).toEqual([
    { callType: 'dialOutCall', dialOutPhoneNumber: '10089', callStatus: 'RINGING' },
    { callType: 'dialOutCall', callStatus: 'IDEL' },
  ])
})

test('the page around the preview calls; the user refuses, and takes the second call', async () => {
  const phone = await playPhone()
  const onReceivePhoneCall = {
    callingPageVisible: true,
    callType: 'incomingCall',
    callStatus: 'RINGING',
    phoneNumber: '555',
  }
  const buttons = () => phone.document.querySelectorAll('.emulator-call menu button')
  phone.tell({ onReceivePhoneCall })
  await expect.poll(() => buttons().length).toBe(2)
  await tap(buttons()[0]!)
  phone.tell({ onReceivePhoneCall })
  await expect.poll(() => phone.printed().length).toBe(3)
  await tap(buttons()[1]!)
  await expect.poll(() => phone.textOf('.emulator-call')).toBe('55500 : 01挂断')
  await tap(buttons()[0]!)
  await expect
    .poll(phone.printed)
    .toEqual([
      'onReceivePhoneCall',
      'onPhoneCallEnd 1',
      'onReceivePhoneCall',
      'onConnectReceivePhoneCall',
      'onPhoneCallEnd 2',
    ])
  expect(phone.told.map((info) => (info as { callStatus: string }).callStatus)).toEqual([
    'IDEL',
    'OFFHOOK',
    'IDEL',
  ])
})

test('the user picks a contact, writes a message and gets one', async () => {
  const phone = await playPhone()
  await phone.call('CONTACT_PICKER_WIDGET', 'pickContact')
  await phone.press('.emulator-contacts li:nth-child(2) button')
  await expect.poll(phone.printed).toHaveLength(1)
  expect(phone.get('CONTACT_PICKER_WIDGET', 'phoneNumberList')).toEqual(['123 4567 8902'])

  await phone.call('SMS_SERVICE_WIDGET', 'openSms')
  const text = phone.document.querySelector('textarea')!
  await phone.press('.emulator-sms footer button')
  await writeInto(text, '第一行\n第二行')
  await expect.poll(() => text.rows).toBe(2)
  await phone.press('.emulator-sms footer button')
  await phone.press('.emulator-sms footer button')
  await expect.poll(() => phone.document.querySelectorAll('.emulator-sms li')).toHaveLength(2)

  const onReceiveSms = {
    receiveSmsPageVisible: true,
    receiveSmsNumber: '555',
    receiveSmsContent: '在吗',
  }
  phone.tell({ onReceiveSms })
  const notice = phone.document.querySelector('.emulator-notice')!
  await expect.poll(() => notice.ariaHidden).toBe('false')
  await expect.poll(() => notice.ariaHidden).toBe('true')
  expect(phone.printed()).toEqual([
    'onContactPickerSelected 小雨 123 4567 8902',
    'onSendSmsSuccess 你好 10086',
    'onSendSmsSuccess 第一行\n第二行 10086',
    'onReceiveSms 在吗 555',
  ])
  const sent = phone.log.filter(({ message }) => message === 'SMS_SERVICE_WIDGET.sendSmsLog')
  expect(sent).toHaveLength(2)
})

test('the page around the preview tilts and shakes the phone', async () => {
  const phone = await playPhone()
  phone.operations.onDeviceShake(() => phone.operations.consoleLog('SCREEN_1', 'b', 'shaken'))
  phone.tell({ accelerometerUpdate: { x: 3.14159, y: 0, z: 9 }, shake: undefined })
  await expect.poll(phone.operations.getGyroscopeGravityX).toBe(3.14)
  await expect.poll(phone.printed).toEqual(['shaken'])
})

test('hidden pages let touches through and keep out of the way of the keyboard', async () => {
  const { document } = await playPhone()
  expect(document.elementFromPoint(180, 300)?.className).toBe('screen-view-inner')
  for (const field of document.querySelectorAll('input, textarea, button')) {
    expect(field.checkVisibility({ visibilityProperty: true })).toBe(false)
  }
})
