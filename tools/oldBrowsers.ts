// What libraries and our own code expect of browsers, and old ones lack.
import { fileURLToPath } from 'node:url'

import type { Plugin } from 'vite'

const ownValues = fileURLToPath(new URL('../src/base/values.ts', import.meta.url))

export const oldBrowsers = (): Plugin => ({
  name: 'old-browsers',
  apply: 'build',
  config: () => ({
    build: {
      rolldownOptions: {
        transform: {
          // Without static blocks the build writes all fields of classes anew: one call each, on every object that is
          // made. Plain assignments do, for types refuse a field that hides an accessor.
          assumptions: { setPublicClassFields: true },
          // The colour library calls it while it loads, before anything could add it.
          inject: { 'Object.hasOwn': [ownValues, 'hasOwn'] },
        },
      },
    },
  }),
})
