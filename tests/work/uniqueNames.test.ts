import { expect, test } from 'vitest'

import { getUniqueName } from '#work/uniqueNames.ts'

test.each([
  ['Button', ['Text'], 'Button'],
  ['Button', ['Button'], 'Button1'],
  ['Button', ['Button', 'Button1'], 'Button2'],
  ['Button3', ['Button3', 'Button4'], 'Button5'],
  ['btn', ['btn', 'Btn1', 'BTN02'], 'btn2'],
  ['7', ['7', '8'], '9'],
  ['屏幕(1)', ['屏幕(1)'], '屏幕(1)1'],
  ['photo20240131123456789', ['photo20240131123456789'], 'photo20240131123456790'],
])('%s beside %j becomes %s', (name, names, unique) => {
  expect(getUniqueName(name, names)).toBe(unique)
})
