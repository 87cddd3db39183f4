import { expect, test } from 'vitest'

import { cutText } from '#base/cutText.ts'

test.each([
  ['短名字', 20, '短名字'],
  ['我的家', 2, '我的'],
  ['我的家😀', 4, '我的家'],
  ['我的家👨‍👩‍👧', 9, '我的家'],
  ['我的家👨‍👩‍👧了', 11, '我的家👨‍👩‍👧'],
  ['好👍🏽', 3, '好'],
  ['🇨🇳🇫🇷', 6, '🇨🇳'],
  ['1️⃣2️⃣', 4, '1️⃣'],
  ['🏴󠁧󠁢󠁥󠁮󠁧󠁿', 5, ''],
])('%j in a length of %d is %j', (text, length, cut) => {
  expect(cutText(text, length)).toBe(cut)
})
