// Programs call operations by the hundred thousand, as members of one object. The bundler makes that
// object of getters, which costs thirty times as much a call, and time at the start for each of them.
import type { Plugin } from 'vite'

const OPERATIONS = 'src/player/operations.ts'
const WRITTEN = /(var operations_exports = )[^({]*\((\{[^}]*\})\)/

export const plainOperations = (): Plugin => ({
  name: 'plain-operations',
  apply: 'build',
  renderChunk(code, chunk) {
    if (!chunk.moduleIds.some((id) => id.endsWith(OPERATIONS))) return null
    if (!WRITTEN.test(code)) this.error(`the object of ${OPERATIONS} looks different now`)
    return code.replace(
      WRITTEN,
      (_, start: string, members: string) => start + members.replaceAll(': () => ', ': '),
    )
  },
})
