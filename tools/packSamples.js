// npm run samples: writes the packaged works in samples/ from their sources.
import { writeFile } from 'node:fs/promises'

import { runnerImport } from 'vite'

const { module } = await runnerImport('./samples/source/samples.ts')
for (const [name, work] of Object.entries(module.works)) {
  await writeFile(`samples/${name}.json`, JSON.stringify(work, null, 2) + '\n')
}
