import { readFile } from 'node:fs/promises'

import { expect, test, vi } from 'vitest'

import { projects, works } from '../../samples/source/samples.ts'

// Node.js 20 has none, and the widgets that authors write ask for its language.
vi.hoisted(() => {
  globalThis.navigator ??= { userAgent: '', language: 'zh-CN' } as Navigator
})

test.each([
  ...Object.entries(works).map(([name, work]) => [`samples/${name}.json`, work] as const),
  ...Object.entries(projects).map(
    ([name, work]) => [`samples/projects/${name}.json`, work] as const,
  ),
])('%s is packed as its source has it', async (file, work) => {
  const packed: unknown = JSON.parse(await readFile(file, 'utf8'))
  expect(packed, 'pack it again: npm run samples').toEqual(JSON.parse(JSON.stringify(work)))
})
