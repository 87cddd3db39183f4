import { createServer } from 'vite'

/** The exports of a file of ours, run in Node.js as it is, from the root: '/samples/source/samples.ts'. */
export async function runSource(path) {
  // Node.js 20 has none, and the widgets that authors write ask for its language.
  globalThis.navigator ??= { userAgent: '', language: 'zh-CN' }
  // Some works are compiled by the editor, whose modules import stylesheets.
  const server = await createServer({
    configFile: false,
    appType: 'custom',
    server: { middlewareMode: true, ws: false },
    optimizeDeps: { noDiscovery: true },
  })
  const exports = await server.ssrLoadModule(path)
  await server.close()
  return exports
}
