import type { Plugin } from 'vite'

const OWN_ADDRESS = 'new URL("mozjpeg_enc.wasm",import.meta.url).href'

/** Our script carries the encoder's WebAssembly. Its own address for it would put a second copy into dist/. */
export const jpegEncoder = (): Plugin => ({
  name: 'jpeg-encoder',
  enforce: 'pre',
  transform: {
    filter: { id: /mozjpeg_enc\.js/ },
    handler: (code) => code.replace(OWN_ADDRESS, '""'),
  },
})
