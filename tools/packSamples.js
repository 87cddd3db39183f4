// npm run samples: writes the packaged works in samples/ from their sources.
import { writeFile } from 'node:fs/promises'

import { runSource } from './runSource.js'

const { works } = await runSource('/samples/source/samples.ts')
for (const [name, work] of Object.entries(works)) {
  await writeFile(`samples/${name}.json`, JSON.stringify(work, null, 2) + '\n')
}
