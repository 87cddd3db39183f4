import { Text } from 'pixi.js'
import { afterEach, expect, test } from 'vitest'

import { playExample } from '../examples/playExample.ts'
import { translation } from '../examples/translation.ts'
import { closeStages } from '../openStage.ts'

afterEach(closeStages)

async function openExample(renderer: 'canvas' | 'webgl' = 'canvas') {
  const { stage, drag } = await playExample(translation, renderer)
  const dialog = stage.components.get_translate_dialog()!
  await expect.poll(() => dialog.play_idle_icon.texture.width).toBe(128)
  /** By mouse, at a point of the dialog. */
  const click = async (x: number, y: number) => {
    await new Promise(requestAnimationFrame)
    const { position } = dialog.container
    await drag([position.x + x, 0 - position.y - y])
  }
  return { stage, drag, dialog, click }
}

test('a long translation scrolls, and a short one after it stands whole', async () => {
  const { drag, dialog } = await openExample('webgl')
  const { translation_text: text, container } = dialog
  const short = { height: container.height, wrap: text.style.wordWrapWidth, y: text.y }
  const scrollbars = () => container.children.filter(({ label }) => label === 'scrollbar')
  expect(scrollbars()).toEqual([])
  // On a busy machine a click may take too long to count as one.
  const showLong = async () => {
    await drag([70, 200])
    return [scrollbars().length, text.style.wordWrapWidth]
  }
  await expect.poll(showLong).toEqual([1, short.wrap - 12])
  const start = text.y
  const [bar] = scrollbars()
  const { x, y } = bar!.children[1]!.getBounds()
  await drag([x + 6 - 200, 240 - y - 6], [x + 6 - 200, 210 - y], [x + 6 - 200, -230])
  await expect.poll(() => text.y).toBeLessThan(start - 100)
  const showShort = async () => {
    await drag([-70, 200])
    return { height: container.height, wrap: text.style.wordWrapWidth, y: text.y }
  }
  await expect.poll(showShort).toEqual(short)
  expect(scrollbars()).toEqual([])
})

test('of a translation as long as a story the lines on show are drawn, down to the last', async () => {
  const { drag, dialog } = await openExample('webgl')
  const story = Array.from({ length: 600 }, (_, line) => `line ${line}`).join('\n')
  dialog.show({ src: 'A', dst: story }, 'a', 'b')
  const { translation_text: text, container } = dialog
  const drawn = () =>
    container.children.flatMap((part) =>
      part instanceof Text && part.isRenderable ? part.text.split('\n') : [],
    )
  expect(drawn()).toContain('line 0')
  expect(drawn().length).toBeLessThan(30)
  const bar = container.children.find(({ label }) => label === 'scrollbar')!
  expect(bar.children[1]!.getBounds().height).toBeGreaterThanOrEqual(24)
  const scrollDown = async () => {
    const { x, y } = bar.children[1]!.getBounds()
    await drag([x + 6 - 200, 240 - y - 6], [x + 6 - 200, -100], [x + 6 - 200, -230])
    return drawn()
  }
  await expect.poll(scrollDown).toContain('line 599')
  expect(text.text).toBe(story)
})

test('its owner hears when to speak, and the close icon before it goes', async () => {
  const { stage, dialog, click } = await openExample()
  const heard: unknown[] = []
  const listen = (payload: unknown) => heard.push(payload)
  stage.events.add_listener('translate_dialog_btn:click', listen)
  const presses: unknown[] = []
  const listenToStage = () => presses.push('press')
  stage.events.add_listener('stage:mousedown', listenToStage)
  dialog.show({ src: 'A', dst: 'B' }, 'a', 'b', () => heard.push(dialog.container.visible))
  const { play_container, close_icon } = dialog
  await click(play_container.x + 8, play_container.y + 8)
  await click(play_container.x + 8, play_container.y + 8)
  await click(close_icon.x + 8, close_icon.y + 8)
  expect(heard).toEqual([{ text: 'B', is_play: false }, { text: 'B', is_play: true }, true])
  expect([dialog.container.visible, presses]).toEqual([false, []])
  stage.events.remove_listener('translate_dialog_btn:click', listen)
  stage.events.remove_listener('stage:mousedown', listenToStage)
})
