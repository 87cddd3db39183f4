import { Text } from 'pixi.js'
import { afterEach, expect, test } from 'vitest'

import { StageScrollbar } from '#stage/components/stageScrollbar.ts'

import { closeStages, openStage } from '../openStage.ts'
import { mouseOn } from '../pointer.ts'

afterEach(closeStages)

test('a text twice as tall as its window scrolls by one window, and back', async () => {
  const stage = await openStage({ width: 200, height: 200, resolution: 2 })
  const text = new Text({ text: 'one\ntwo\nthree\nfour', x: -80, y: -60 })
  stage.app.get_app().stage.addChild(text)
  const shown = text.height / 2
  const scrollbar = new StageScrollbar(stage.app)
  scrollbar.draw_scroll_bar(text, -60, shown, 10)
  stage.render()
  expect(scrollbar.scrollbar_btn.height).toBeCloseTo(shown / 2)

  const mouse = mouseOn(stage)
  const x = -80 + text.width + 11
  await mouse.press(x, 55)
  await mouse.drag(x, -95)
  await expect.poll(() => text.y).toBeCloseTo(-60 - shown)
  await mouse.drag(x, 95)
  await expect.poll(() => text.y).toBe(-60)
  await mouse.release(x, 95)
  await mouse.drag(x, -95)
  expect(text.y).toBe(-60)
})
