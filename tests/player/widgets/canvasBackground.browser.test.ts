import { afterEach, expect, test, vi } from 'vitest'

import { setCanvasBackgroundImage } from '#player/widgets/canvas/canvasBackground.ts'

import { closeStages, colourAt, drawPicture, openStage } from '../../stage/openStage.ts'

afterEach(() => {
  closeStages()
  vi.restoreAllMocks()
})

test('a canvas shows the picture that was chosen last, whichever loads first, until it is taken away', async () => {
  const stage = await openStage()
  const choose = (colour?: string) =>
    setCanvasBackgroundImage(stage, colour && drawPicture(20, 10, [[colour]]), 'cover')
  let finish = () => {}
  vi.spyOn(HTMLImageElement.prototype, 'decode').mockImplementationOnce(
    () => new Promise((resolve) => (finish = resolve)),
  )
  const late = choose('red')
  await choose('lime')
  finish()
  await late
  expect(colourAt(stage, 0, 0)).toBe('#00ff00ff')
  await choose()
  expect(colourAt(stage, 0, 0)).toBe('#000000ff')
})
