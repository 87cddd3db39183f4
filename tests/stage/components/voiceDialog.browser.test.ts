import { afterEach, expect, test, vi } from 'vitest'

import { allMakers } from '#stage/components/allMakers.ts'
import { VoiceType } from '#stage/stageTypes.ts'

import { iconSheet } from '../examples/iconSheet.ts'
import { playExample } from '../examples/playExample.ts'
import { voice, VOICE_OPTIONS } from '../examples/voice.ts'
import { closeStages, openStage } from '../openStage.ts'
import { fingersOn } from '../pointer.ts'

afterEach(() => {
  vi.useRealTimers()
  closeStages()
})

async function openDialog(countdown_opt = VOICE_OPTIONS.countdown_opt, width = 360) {
  const stage = await openStage({ width, height: 640, makers: allMakers, resolution: 2 })
  stage.components.init({ voice_dialog: { url: iconSheet(), ...VOICE_OPTIONS, countdown_opt } })
  const dialog = stage.components.get_voice_dialog()!
  await expect.poll(() => dialog.close_button.texture.width).toBe(128)
  return { stage, dialog }
}

test.each([
  { max_duration: 60, thresholds: 57, shown: ['00:56', '3 s left', '2 s left', '1 s left'] },
  { max_duration: 10, thresholds: 20, shown: ['00:06', '00:07', '00:08', '00:09'] },
])('after $max_duration seconds the time is up', async ({ shown, ...countdown }) => {
  const { stage, dialog } = await openDialog(countdown)
  const onTimeUp = vi.fn<() => void>(() => stage.components.destroy({ voice_dialog: true }))
  stage.events.add_listener('voice_dialog:recorder_time_up', onTimeUp)
  vi.useFakeTimers()
  dialog.show(VoiceType.RECORDING)
  dialog.set_state('recording')
  const { text } = dialog.recorder_panel.counter
  expect([dialog.content.text, text.text]).toEqual(['Recording ...', ''])
  vi.advanceTimersByTime(1000)
  expect([dialog.content.visible, text.text]).toEqual([false, '00:01'])
  const seen: string[] = []
  for (let second = 2; second < countdown.max_duration; second++) {
    vi.advanceTimersByTime(1000)
    seen.push(text.text.trim())
  }
  expect(seen.slice(-4)).toEqual(shown)
  expect(onTimeUp).not.toHaveBeenCalled()
  vi.advanceTimersByTime(5000)
  expect(onTimeUp).toHaveBeenCalledOnce()
  stage.events.remove_listener('voice_dialog:recorder_time_up', onTimeUp)
  expect(vi.getTimerCount()).toBe(0)
})

test('a long text lets the dialog grow, with all its buttons inside', async () => {
  const { stage, dialog } = await openDialog()
  dialog.show(VoiceType.RECOGNITION)
  dialog.set_state('recognizing')
  dialog.set_content('字'.repeat(26))
  expect(dialog.container.y).toBe(320 - 270)
  dialog.set_content('字'.repeat(78))
  dialog.set_state('success')
  const { container, confirm_button, central_button, content } = dialog
  expect(container.y).toBe(320 - 270 - 104)
  expect(confirm_button.y).toBe(central_button.y)
  expect(content.y + content.height / 2).toBeLessThan(central_button.y - central_button.height / 2)
  stage.resize(400, 600)
  expect(container.y).toBe(300 - 270)
})

test('on a narrow stage all of it stays inside, whatever is said', async () => {
  const { dialog } = await openDialog(undefined, 280)
  dialog.show(VoiceType.RECOGNITION)
  dialog.set_text_record({ ...VOICE_OPTIONS.text_record, recognition_cancel: 'Once again' })
  dialog.set_state('success')
  dialog.set_content('Whatever wide letters will swim with me. '.repeat(20))
  const { container, content, confirm_button, cancel_button, central_button } = dialog
  expect(container.y).toBe(16 - 320)
  expect(content.y + content.height / 2).toBeLessThan(central_button.y - 35)
  const { minX, maxX } = container.getLocalBounds()
  expect([minX, maxX]).toEqual([0, 280 - 32])
  expect(cancel_button.x + cancel_button.width / 2).toBeLessThan(confirm_button.x)
  // The next one has its full size again, and room for it.
  dialog.set_content('We will swim with whales. '.repeat(4))
  expect(content.scale.x).toBe(1)
  expect(content.y + content.height / 2).toBeLessThan(central_button.y - 30)
  dialog.set_state('recording')
  expect(dialog.recorder_panel.bar.shape.getBounds().width).toBeLessThan(280 - 32)
})

test('a finger presses a button, which doesn’t stay pale', async () => {
  const { stage, dialog } = await openDialog()
  const listener = vi.fn<(payload: unknown) => void>()
  stage.events.add_listener('voice_dialog_btn:click', listener)
  dialog.show(VoiceType.RECORDING)
  stage.render()
  const finger = fingersOn(stage)
  await finger.put([0, -210])
  await finger.lift()
  stage.events.remove_listener('voice_dialog_btn:click', listener)
  expect(listener.mock.calls).toEqual([[{ type: 'recorder_btn' }]])
  expect(dialog.central_button.alpha).toBe(1)
})

test('new texts replace those that show', async () => {
  const { dialog } = await openDialog()
  dialog.show(VoiceType.RECOGNITION)
  dialog.set_state('failure')
  const { text_record } = VOICE_OPTIONS
  dialog.set_text_record({
    ...text_record,
    recognition_failure: 'Pardon?',
    recognition_cancel: 'X',
  })
  expect([dialog.content.text, dialog.cancel_button.text]).toEqual(['Pardon?', 'X'])
  dialog.show(VoiceType.RECORDING)
  dialog.set_voice_record_duration(5)
  dialog.set_state('done')
  expect(dialog.player_panel.counter.text.text).toBe('00:00')
  dialog.set_voice_record_duration(75)
  expect([dialog.player_panel.counter.text.text, dialog.get_state()]).toEqual(['01:15', 'done'])
})

test('its buttons lead through a recording', async () => {
  const { stage, drag } = await playExample(voice, 'canvas')
  const dialog = stage.components.get_voice_dialog()!
  await expect.poll(() => dialog.close_button.texture.width).toBe(128)
  // On a busy machine its ten seconds would be over before the second press.
  vi.useFakeTimers({ toFake: ['setInterval'] })
  const clicked: string[] = []
  const listen = ({ type }: { type: string }) => clicked.push(type)
  stage.events.add_listener('voice_dialog_btn:click', listen)
  const press = async (...way: [x: number, y: number][]) => {
    await new Promise(requestAnimationFrame)
    await new Promise(requestAnimationFrame)
    await drag(...way)
  }
  const centre: [number, number] = [0, -130]
  await press(centre)
  await press(centre, [0, -60], [0, 0])
  await press(centre)
  await press([130, -130])
  await press([0, 200])
  await press([220 - 16 - 32, -240 + 270 - 30])
  stage.events.remove_listener('voice_dialog_btn:click', listen)
  expect(clicked).toEqual(['recorder_btn', 'terminate_btn', 'confirm_btn'])
  expect(dialog.get_visible()).toBe(false)
})
