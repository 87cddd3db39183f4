import { expect, test } from 'vitest'

import {
  isValidIdentifier,
  NAME_FORBIDDEN_CHARS_PATTERN,
  truncateByDisplayWidth,
} from '#base/names.ts'

test.each([
  ['变量1', true],
  ['a_b', true],
  ['1a', false],
  ['_a', false],
  ['', false],
  ['a b', false],
])('a variable may be called "%s": %s', (name, isValid) => {
  expect(isValidIdentifier(name)).toBe(isValid)
})

test('titles keep letters, digits, brackets and a few marks', () => {
  const title = "名-1_(a)（b）.'x' <b>😀\n!"
  expect(title.replace(NAME_FORBIDDEN_CHARS_PATTERN, '')).toBe("名-1_(a)（b）.'x' b")
})

test('a Chinese character takes two columns of a title', () => {
  expect(truncateByDisplayWidth('ab字c', 3)).toBe('ab')
  expect(truncateByDisplayWidth('ab字c', 4)).toBe('ab字')
})
