// npm run samples: writes the packaged works in samples/ from their sources, and in samples/projects/
// those that the editor can open.
import { mkdir, writeFile } from 'node:fs/promises'

import { runSource } from './runSource.js'

const { works, projects } = await runSource('/samples/source/samples.ts')
await mkdir('samples/projects', { recursive: true })
for (const [folder, contents] of Object.entries({ samples: works, 'samples/projects': projects })) {
  for (const [name, content] of Object.entries(contents)) {
    await writeFile(`${folder}/${name}.json`, JSON.stringify(content, null, 2) + '\n')
  }
}
