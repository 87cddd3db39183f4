// The encoders. They take their time: load this file in a worker.
import { reduceColours } from './reduceColours.ts'

const OPTIMISATION_LEVEL = 2

/** With the codec's own options: progressive, quality 75. */
export const jpeg_encode = encoder(
  'init_jpeg_encode',
  async () => {
    const { default: encode, init } = await import('@jsquash/jpeg/encode.js')
    const { default: address } = await import('@jsquash/jpeg/codec/enc/mozjpeg_enc.wasm?url&inline')
    await init({ locateFile: locate(address) })
    return encode
  },
  (encode, picture: ImageData) => encode(picture),
)

/** Makes a PNG smaller without changing how it looks. */
export const optipng_compress = encoder(
  'init_optipng_compress',
  async () => {
    const { default: createOptiPng } = await import('./optipng/optipng.mjs')
    const { default: address } = await import('./optipng/optipng.wasm?url&inline')
    return createOptiPng({ locateFile: locate(address) })
  },
  (codec, png: ArrayBuffer) => {
    const bytes = new Uint8Array(png)
    const place = codec._malloc(bytes.length)
    codec.HEAPU8.set(bytes, place)
    const size = codec._compress_png(place, bytes.length, OPTIMISATION_LEVEL)
    codec._free(place)
    if (!size) throw new Error('this is no PNG')
    const result = codec._result_ptr()
    const smaller = codec.HEAPU8.slice(result, result + size).buffer
    codec._free_result()
    return smaller
  },
)

/** Draws the picture with at most 256 colours: its PNG is far smaller then. */
export async function quant_process(picture: ImageData): Promise<ImageData> {
  try {
    return reduceColours(picture, 256)
  } catch (error) {
    console.error('init_quant_process err, return origin data;', error)
    return picture
  }
}

let modulePath = ''

/** The WebAssembly files are loaded from this folder then, in place of those that our scripts carry. */
export function set_path(folder: string): void {
  modulePath = folder
}

const locate = (address: string) => (name: string) => (modulePath ? modulePath + name : address)

/** Loads the codec with the first picture. Its failures cost the saving, never the picture. */
function encoder<Codec, Input, Result>(
  name: string,
  load: () => Promise<Codec>,
  encode: (codec: Codec, input: Input) => Promise<Result> | Result,
) {
  let codec: Promise<Codec> | undefined
  return async (input: Input): Promise<Result | Input> => {
    try {
      codec ??= load()
      return await encode(await codec, input)
    } catch (error) {
      // After a failure its memory can be in any state.
      codec = undefined
      console.error(`${name} err, return origin data;`, error)
      return input
    }
  }
}
