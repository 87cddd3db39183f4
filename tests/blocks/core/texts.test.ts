import { expect, onTestFinished, test } from 'vitest'

import { Msg } from '#blocks/core/messages/msg.ts'
import { tokenize_interpolation } from '#blocks/core/util/messageSlots.ts'
import {
  common_word_prefix,
  common_word_suffix,
  string_trim,
  wrap,
} from '#blocks/core/util/texts.ts'

function addMessage(key: string, text: string) {
  Msg[key] = text
  onTestFinished(() => {
    delete Msg[key]
  })
}

test.each([
  ['', []],
  ['100%', ['100%']],
  ['Delete %1 Blocks', ['Delete ', 1, ' Blocks']],
  ['%1%02%%3%a', [1, 2, '%3%a']],
  ['a %{TMB_GREETING}!', ['a hello ', 1, '!']],
  ['%{tmb_greeting}', ['hello ', 1]],
  ['%{GREETING}%{}%{TMB_NO}', ['%{GREETING}%{}%{TMB_NO}']],
  ['%1 %{TMB_GREETING %2', [1, ' %{TMB_GREETING %2']],
])('%j consists of %j', (message, tokens) => {
  addMessage('GREETING', 'hello %1')
  expect(tokenize_interpolation(message)).toEqual(tokens)
})

test.each([
  [['Hello world', 'Hello there'], 6, 0],
  [['Hello', 'Hello'], 5, 5],
  [['Hell', 'Hello'], 0, 0],
  [['Hello', 'Hell'], 4, 0],
  [['go left now', 'turn now'], 0, 4],
  [['alone'], 5, 5],
  [[], 0, 0],
])('%j begin with %d and end with %d equal characters', (texts, prefix, suffix) => {
  expect(common_word_prefix(texts)).toBe(prefix)
  expect(common_word_suffix(texts)).toBe(suffix)
})

test.each([
  ['short', 5, 'short'],
  ['aa bb cc dd', 5, 'aa bb\ncc dd'],
  ['uncomfortable', 5, 'uncomfortable'],
  ['Moves the block to the front of the others', 22, 'Moves the block to the\nfront of the others'],
  ['first line\nsecond', 20, 'first line\nsecond'],
])('%j in %d columns', (text, width, wrapped) => {
  expect(wrap(text, width)).toBe(wrapped)
})

test('blanks at the ends of lines go, those at the beginning stay', () => {
  expect(string_trim('  one  \n  two  \n')).toBe('  one\n  two')
})
