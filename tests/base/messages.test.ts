import { expect, test } from 'vitest'

import {
  DEFAULT_LOCALE,
  formatIntlMessage,
  getMessage,
  mergeMessages,
  messagesByLocale,
  toPlayerMessageKey,
  translateMessageKey,
} from '#base/messages.ts'

const indexOutOfRange = 'player/indexOutOfRange'

test.each([
  [{ name: 'Radio', index: 9 }, 'Radio: 第9项 在Radio中不存在'],
  [{ name: '{index}', index: 0 }, '{index}: 第0项 在{index}中不存在'],
  [{}, ': 第项 在中不存在'],
  [undefined, '{name}: 第{index}项 在{name}中不存在'],
])('with the values %o a text reads "%s"', (values, text) => {
  expect(getMessage('en-US', indexOutOfRange, values)).toBe(text)
})

test('a reference of the runtime log becomes its text, any other text stays', () => {
  const reference = toPlayerMessageKey('widgetDisabled')
  const read = (text: string) => translateMessageKey(DEFAULT_LOCALE, text, { name: 'Button' })
  expect(read(reference)).toBe('积木 Button 对应控件被禁用')
  expect(read(reference + ' ')).toBe(reference + ' ')
  expect(read('%{TOVI_Widget.basic}')).toBe('%{TOVI_Widget.basic}')
  expect(read('%{TOVI_player/noSuchMessage}')).toBeUndefined()
  expect(getMessage(DEFAULT_LOCALE, 'constructor')).toBeUndefined()
})

test('merged texts reach those who hold the table; unknown locales are left out', () => {
  const table = messagesByLocale[DEFAULT_LOCALE]
  mergeMessages({ en: { a: 'a' }, [DEFAULT_LOCALE]: { 'TYPE.a': '{n}个' } })
  expect(table?.['TYPE.a']).toBe('{n}个')
  expect(formatIntlMessage('TYPE.a', { n: 3 })).toBe('3个')
  expect(Object.keys(messagesByLocale)).toEqual([DEFAULT_LOCALE])
})
