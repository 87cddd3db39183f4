import { expect, test } from 'vitest'

import { extractRichTextFonts } from '#work/richTextFonts.ts'

test('the fonts of a rich text are listed once, in the order of their first use', () => {
  const text =
    '<p class="ql-font-b_2 x">a</p><p class="ql-font-a">b</p><i class="ql-font-b_2">c</i>'
  expect(extractRichTextFonts(text)).toEqual(['b_2', 'a'])
  expect(extractRichTextFonts('ql-font-黑体')).toEqual([''])
  expect(extractRichTextFonts({ ops: [] })).toEqual([])
})
