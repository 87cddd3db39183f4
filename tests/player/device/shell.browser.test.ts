import { expect, test, vi } from 'vitest'

import { onDeviceReady } from '#player/device/onDeviceReady.ts'

import { hearWidgetEvents, openWorkWithInstances } from '../deviceWidgets.ts'
import { toviShell } from '../inShell.ts'
import { runProgram, watchLog, widgetRecord } from '../openWork.ts'

const picker = widgetRecord({ id: 'CONTACT_PICKER_WIDGET_1' })
const messenger = (id: string) =>
  widgetRecord({ id, attributes: { phoneNumber: '10086', smsContent: '你好' } })
const messengers = [messenger('SMS_SERVICE_WIDGET_1'), messenger('SMS_SERVICE_WIDGET_2')]

openWorkWithInstances([picker, ...messengers])
onDeviceReady()

const run = (text: string) => runProgram(`return (async () => { ${text} })()`) as Promise<unknown>

test.each([
  ['getCameraTakePhoto', 'file:///storage/photo.jpg'],
  ['getCameraChoosePhoto', 'file:///storage/photo.jpg'],
  ['getCameraTakeVideo', 'file:///storage/video.mp4'],
])('%s gives what the shell answers', async (operation, address) => {
  const program = `
    const got = []
    await Tovi.${operation}(async (address) => got.push(address))
    return got`
  expect(await run(program)).toEqual([address])

  const log = watchLog()
  toviShell.refuse('CAMERA')
  expect(await run(program)).toEqual([])
  toviShell.grant('CAMERA')
  expect(log).toMatchObject([{ type: 'error', message: expect.stringMatching(/^%{TOVI_player/) }])
})

test('the program chooses the camera for its photos', async () => {
  toviShell.pictureRequests.length = 0
  await run(`
    Tovi.setCameraDirectionOption('FRONT')
    await Tovi.getCameraTakePhoto(async () => {})
    Tovi.setCameraDirectionOption('BACK')
    await Tovi.getCameraTakePhoto(async () => {})`)
  expect(toviShell.pictureRequests).toMatchObject([{ cameraDirection: 1 }, { cameraDirection: 0 }])
})

test('without a camera plugin the statement fails with a reason', async () => {
  const log = watchLog()
  const { camera } = navigator as unknown as { camera: object }
  Object.defineProperty(navigator, 'camera', { value: undefined, configurable: true })
  await expect(run('await Tovi.getCameraTakePhoto(async () => {})')).rejects.toThrow(
    'the shell has no plugin navigator.camera',
  )
  Object.defineProperty(navigator, 'camera', { value: camera, configurable: true })
  expect(log).toMatchObject([{ message: '%{TOVI_player/cameraNotSupportError}' }])
})

test('brightness goes to the screen in hundredths, and a broken plugin is told', async () => {
  const read = () => run('return Tovi.brightness.getBrightness()')
  expect(await read()).toBe(-1)
  await run('Tovi.brightness.setBrightness(45.6); Tovi.brightness.setKeepScreenOn(true)')
  expect(toviShell.screen).toEqual({ brightness: 0.456, isKeptOn: true })
  expect(await read()).toBe(46)
  toviShell.breakBrightness(true)
  await expect(read()).rejects.toThrow('getBrightness error')
  toviShell.breakBrightness(false)
})

test('a program goes on where the shell can’t keep the screen on', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { plugins } = (window as unknown as { cordova: { plugins: { brightness?: object } } })
    .cordova
  const { brightness } = plugins
  delete plugins.brightness
  await run('Tovi.brightness.setKeepScreenOn(true)')
  plugins.brightness = brightness
  expect(error).toHaveBeenCalledOnce()
  error.mockRestore()
})

test('the battery answers although its plugin speaks only of changes', async () => {
  vi.useFakeTimers()
  const read = async () => {
    const level = run('return Tovi.getBatteryLevel()')
    await vi.advanceTimersByTimeAsync(1000)
    return level
  }
  expect([await read(), await read()]).toEqual([80, 80])
  toviShell.charge(81)
  expect(await read()).toBe(81)
  vi.useRealTimers()
})

test('the phone vibrates, and stops; where it refuses, the program goes on', async () => {
  await run(`
    Tovi.startDeviceVibrating()
    Tovi.startDeviceVibrating(1e12)
    Tovi.stopDeviceVibrating()`)
  expect(toviShell.vibrations).toEqual([1000, 2147483647, 0])

  const complaint = vi.spyOn(console, 'error').mockImplementation(() => {})
  toviShell.refuseVibration(true)
  await run('Tovi.startDeviceVibrating()')
  expect(complaint.mock.calls).toEqual([[new Error('vibrate error')]])
  toviShell.refuseVibration(false)
  complaint.mockRestore()
})

test('a picked contact is kept, also one without a number', async () => {
  const heard = hearWidgetEvents(picker, 'onContactPickerSelected')
  const pick = `Tovi.callMethod('${picker.id}', 'pickContact')`
  await run(pick)
  await expect.poll(() => heard).toHaveLength(1)
  expect(heard[0]!.slice(2)).toEqual(['小雨', '10086', ['10086', '10010']])
  toviShell.willPick({
    displayName: '外公',
    phoneNumbers: null,
    photos: [{ value: 'content://1' }],
  })
  await run(pick)
  await expect.poll(() => heard).toHaveLength(2)
  const kept = ['contactName', 'phoneNumber', 'phoneNumberList', 'contactAvatar'].map((key) =>
    runProgram(`return Tovi.getProperty('${picker.id}', '${key}')`),
  )
  expect(kept).toEqual(['外公', '', [], 'content://1'])
})

test('messages go out, fail and come in', async () => {
  const heard = hearWidgetEvents(
    messengers[0]!,
    'onSendSmsSuccess',
    'onSendSmsFailed',
    'onReceiveSms',
  )
  const send = `Tovi.callMethod('${messengers[0]!.id}', 'sendSms')`
  await run(send)
  await expect.poll(() => heard).toHaveLength(1)
  toviShell.refuse('SEND_SMS')
  await run(send)
  await expect.poll(() => toviShell.toasts).toContain('应用需要开启短信权限')
  toviShell.receiveMessage({ phoneNumber: '555', text: '在吗' })
  expect(toviShell.sentMessages).toEqual([{ phoneNumber: '10086', text: '你好' }])
  expect(heard).toEqual([
    ['onSendSmsSuccess', 'SMS_SERVICE_WIDGET_1', '你好', '10086'],
    ['onSendSmsFailed', 'SMS_SERVICE_WIDGET_1', '你好', '10086'],
    ['onReceiveSms', 'SMS_SERVICE_WIDGET_1', '在吗', '555'],
    ['onReceiveSms', 'SMS_SERVICE_WIDGET_2', '在吗', '555'],
  ])
})
