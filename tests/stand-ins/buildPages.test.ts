import { existsSync } from 'node:fs'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { keepLastParts } from '../../tools/buildPages.js'

test('pages find parts of the build before the present one, and none of those before', async () => {
  const builds = await mkdtemp(join(tmpdir(), 'builds-'))
  onTestFinished(() => rm(builds, { recursive: true }))
  const build = async (name: string) => {
    for (const folder of ['assets', 'editor']) {
      await mkdir(join(builds, name, folder), { recursive: true })
      await writeFile(join(builds, name, folder, `canvas-${name}.js`), '')
    }
    keepLastParts(join(builds, name), builds)
  }
  await build('a')
  await build('b')
  await rm(join(builds, 'a'), { recursive: true })
  await build('c')
  const found = ['a', 'b', 'c'].filter((name) =>
    existsSync(join(builds, 'c', 'assets', `canvas-${name}.js`)),
  )
  expect(found).toEqual(['b', 'c'])
})
