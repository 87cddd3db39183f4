import { readFileSync } from 'node:fs'

import type { Plugin } from 'vite'

/** Vite lists the licences of packages alone, and this library is built by us. */
export const optipngLicence = (list: string): Plugin => ({
  name: 'optipng-licence',
  enforce: 'post',
  generateBundle: {
    order: 'post',
    handler(_, bundle) {
      const file = bundle[list]
      if (file?.type !== 'asset') return this.error(`${list} isn't there`)
      const text = readFileSync('src/services/imageCodec/optipng/LICENSE.txt', 'utf8')
      file.source += `\n## OptiPNG - 0.7.7 (Zlib)\n\n${text}`
    },
  },
})
