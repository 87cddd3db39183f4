import { readFileSync } from 'node:fs'

import { expect, test } from 'vitest'

import * as Tovi from '#player/operations.ts'

const readNames = (file: string) =>
  readFileSync(new URL(file, import.meta.url), 'utf8')
    .split('\n')
    .filter(Boolean)

test('programs find the published names, and no other', () => {
  const published = readNames('publishedOperations.txt')
  const built = Object.keys(Tovi)
  expect(built.filter((name) => !published.includes(name))).toEqual([])
  // The list only ever gets shorter.
  expect(published.filter((name) => !built.includes(name))).toEqual(readNames('notBuiltYet.txt'))
})
