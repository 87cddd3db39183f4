import { readFileSync } from 'node:fs'

import { expect, test } from 'vitest'

import * as Tovi from '#player/operations.ts'

test('programs find the published names, and no other', () => {
  const list = readFileSync(new URL('publishedOperations.txt', import.meta.url), 'utf8')
  expect(Object.keys(Tovi).toSorted()).toEqual(list.trim().split('\n').toSorted())
})
