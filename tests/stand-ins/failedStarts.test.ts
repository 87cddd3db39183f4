import { spawnSync } from 'node:child_process'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

async function makeFolder(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'start-'))
  onTestFinished(() => rm(folder, { recursive: true }))
  return folder
}

/** The lines that the tool writes when it can't start. */
function runInVain(tool: string, options: { cwd?: string; env?: NodeJS.ProcessEnv }): string[] {
  const [name, ...args] = tool.split(' ')
  const command = [resolve('tools', name!), ...args]
  const env = { ...process.env, VITEST: '', NO_COLOR: '1', ...options.env }
  const { status, stderr } = spawnSync(process.execPath, command, { ...options, env })
  expect(status).toBe(1)
  return String(stderr).trimEnd().split('\n')
}

test.each([
  ['C# games', 'setup.js', '"#"'],
  ['100%', 'setup.js --browser', '"%"'],
])('in a folder named "%s" one line tells why nothing starts', async (name, tool, sign) => {
  const cwd = join(await makeFolder(), name)
  await mkdir(cwd)
  expect(runInVain(tool, { cwd })).toEqual([expect.stringContaining(`folder with ${sign}`)])
})

test('one line tells that Node.js is too old', () => {
  const makeOld = "import util from 'node:util'; delete util.styleText"
  const env = { NODE_OPTIONS: `--import=data:text/javascript,${encodeURIComponent(makeOld)}` }
  expect(runInVain('setup.js', { env })).toEqual([expect.stringContaining('needs Node.js')])
})

test('one is told to move a damaged folder of saved apps away, and not one that can not be made', async () => {
  const folder = await makeFolder()
  await writeFile(join(folder, 'data.mdb'), 'no database')
  const startWith = (SERVICE_DATA: string) =>
    runInVain('start.js', { env: { SERVICE_DATA, PAGES_ARE_BUILT: '1' } })
  const reason = expect.stringContaining("Saved apps can't be kept")
  expect(startWith(folder)).toEqual([reason, expect.stringContaining('Move that folder away')])
  expect(startWith(join(folder, 'data.mdb', 'data'))).toEqual([reason])
})
