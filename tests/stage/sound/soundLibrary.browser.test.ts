import { expect, test, vi } from 'vitest'

import { AudioPlayer } from '#stage/sound/audioPlayer.ts'
import { loadSoundLibrary } from '#stage/sound/soundLibrary.ts'

import { tone } from './tone.ts'

test('the first touch allows all sounds of a work to be played on an iPhone', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone; CPU iPhone OS 16_0')
  await loadSoundLibrary()
  document.dispatchEvent(new Event('touchstart'))
  // An element that is made later keeps silent until somebody touches the page again.
  const makeElement = vi.spyOn(window, 'Audio').mockImplementation(function () {
    return document.createElement('audio')
  })
  for (let index = 0; index < 30; index++) AudioPlayer.load(`${index}`, tone(1))
  expect(makeElement).not.toHaveBeenCalled()
})
