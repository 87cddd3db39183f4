// The worker of imageQueue.ts. It answers every request: an encoder that fails gives back its input.
import { jpeg_encode, optipng_compress, quant_process } from '#services/imageCodec/codecs.ts'

export type ImageWorkerRequest = { id: string } & (
  | { type: 'mozjpeg' | 'transparent_png'; data: ImageData }
  | { type: 'optipng'; buffer: ArrayBuffer }
)

export interface ImageWorkerReply {
  id: string
  type: 'compress_jpeg_done' | 'compress_transparent_png_done' | 'compress_png_done'
  data: ImageData | ArrayBuffer
}

addEventListener('message', ({ data: request }: MessageEvent<ImageWorkerRequest>) => {
  void compress(request).then((reply) => postMessage({ id: request.id, ...reply }))
})

async function compress(request: ImageWorkerRequest): Promise<Omit<ImageWorkerReply, 'id'>> {
  switch (request.type) {
    case 'mozjpeg':
      return { type: 'compress_jpeg_done', data: await jpeg_encode(request.data) }
    case 'transparent_png':
      return { type: 'compress_transparent_png_done', data: await quant_process(request.data) }
    case 'optipng':
      return { type: 'compress_png_done', data: await optipng_compress(request.buffer) }
  }
}
