import { spawnSync } from 'node:child_process'
import { mkdir, mkdtemp, rm, utimes, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

const needed = { 'node_modules/a': { integrity: 'a2' } }
const optional = { integrity: 'b1', optional: true, cpu: [process.arch] }
const forHere = { 'node_modules/b': { ...optional, os: [process.platform] } }
const forOthers = { 'node_modules/c': { ...optional, os: ['another'] } }

/** The tool in a folder with these packages. What it gives is the command for npm. */
async function setUp(installed: object | undefined, year: string) {
  const cwd = await mkdtemp(join(tmpdir(), 'setup-'))
  onTestFinished(() => rm(cwd, { recursive: true }))
  const write = async (file: string, packages: object, time: string) => {
    await writeFile(join(cwd, file), JSON.stringify({ packages }))
    await utimes(join(cwd, file), new Date(time), new Date(time))
  }
  await write('package-lock.json', { '': {}, ...needed, ...forHere, ...forOthers }, '2027')
  await mkdir(join(cwd, 'node_modules'))
  if (installed) await write('node_modules/.package-lock.json', installed, year)

  const env = { ...process.env, npm_execpath: join(cwd, 'npm.cjs') }
  return async (npm = 'console.log(process.argv[2])') => {
    await writeFile(env.npm_execpath, npm)
    const { stdout } = spawnSync(process.execPath, [resolve('tools/setup.js')], { cwd, env })
    return String(stdout).trim()
  }
}

test.each([
  ['a fresh clone gets its packages', undefined, '2027', 'ci'],
  ['a copied folder starts without a network', { ...needed, ...forHere }, '2026', ''],
  ['a new version gets its packages after a wrong clock', forHere, '2028', 'install'],
  ['a folder from another system gets its own', { ...needed, ...forOthers }, '2028', 'install'],
])('%s', async (_, installed, year, command) => {
  const run = await setUp(installed, year)
  expect(await run()).toBe(command)
})

test.each([
  ['npm fails: the packages from before stay', 'process.exit(1)', 'install'],
  ['somebody ends it: all of them come anew', 'process.kill(process.ppid)', 'ci'],
])('during an update %s', async (_, npm, command) => {
  const run = await setUp(forHere, '2027')
  await run(npm)
  expect(await run()).toBe(command)
})
