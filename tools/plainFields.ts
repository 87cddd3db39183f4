// Old browsers know no static blocks, so the build writes all fields of classes anew: one call each,
// on every object that is made. Plain assignments do, for types refuse a field that hides an accessor.
import type { Plugin } from 'vite'

export const plainFields = (): Plugin => ({
  name: 'plain-fields',
  apply: 'build',
  config: () => ({
    build: {
      rolldownOptions: { transform: { assumptions: { setPublicClassFields: true } } },
    },
  }),
})
