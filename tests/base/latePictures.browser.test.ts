import { expect, test } from 'vitest'

import { askForPicturesWhenOnline } from '#base/latePictures.ts'

test.each([
  'background: url("data:,") var(--colour);',
  'background-image: url("data:,"), url("data:,1");',
])('an element keeps its style when there is a network again: %s', (style) => {
  askForPicturesWhenOnline()
  document.body.innerHTML = `<p style='${style}'></p>`
  window.dispatchEvent(new Event('online'))
  expect(document.querySelector('p')!.style.cssText).toBe(style)
})
