import { expect, test } from 'vitest'

import { packagedWork, widgetRecord } from '../openWork.ts'
import { playWork } from '../playWork.ts'

const [FIRST, LAST] = ['أحب', 'كثيرا']
const text = `${FIRST} Python ${LAST}`

test.each([
  ['TEXT_WIDGET_1', { content: text, textAlign: 'left' }],
  ['BUTTON_WIDGET_1', { text }],
  ['NEW_BUTTON_WIDGET_1', { text, textVisible: true }],
  ['RADIO_WIDGET_1', { options: [{ content: text }] }],
])('in %s an Arabic sentence with a Latin word runs to the left', async (id, attributes) => {
  const size = { width: 300, height: 40 }
  const { document } = await playWork(packagedWork([widgetRecord({ id, attributes, size })]))
  const shown = document
    .createTreeWalker(document.getElementById(id)!, NodeFilter.SHOW_TEXT)
    .nextNode()!
  const leftOf = (word: string) => {
    const range = document.createRange()
    range.setStart(shown, text.indexOf(word))
    range.setEnd(shown, text.indexOf(word) + word.length)
    return range.getBoundingClientRect().left
  }
  expect(leftOf(FIRST)).toBeGreaterThan(leftOf(LAST))
})
