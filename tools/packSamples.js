// npm run samples: writes the packaged works in samples/ from their sources.
import { writeFile } from 'node:fs/promises'

import { createServer } from 'vite'

// Node.js 20 has none, and the widgets that authors write ask for its language.
globalThis.navigator ??= { userAgent: '', language: 'zh-CN' }

// Some works are compiled by the editor, whose modules import stylesheets.
const server = await createServer({
  configFile: false,
  appType: 'custom',
  server: { middlewareMode: true, ws: false },
  optimizeDeps: { noDiscovery: true },
})
const { works } = await server.ssrLoadModule('/samples/source/samples.ts')
for (const [name, work] of Object.entries(works)) {
  await writeFile(`samples/${name}.json`, JSON.stringify(work, null, 2) + '\n')
}
await server.close()
