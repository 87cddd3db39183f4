import { readFile } from 'node:fs/promises'

import { expect, test } from 'vitest'

import { works } from '../../samples/source/samples.ts'

test.each(Object.entries(works))('%s is packed as its source has it', async (name, work) => {
  const packed: unknown = JSON.parse(await readFile(`samples/${name}.json`, 'utf8'))
  expect(packed, 'pack it again: npm run samples').toEqual(JSON.parse(JSON.stringify(work)))
})
