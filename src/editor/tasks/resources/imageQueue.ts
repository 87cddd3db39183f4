// Makes the pictures that an author adds smaller, one after another.
import { generateUuid } from '#base/ids.ts'
import { inTime } from '#base/timing.ts'
import {
  blob_to_arrayBuffer,
  get_file_from_array_buffer,
  imagedata_to_blob,
} from '#services/imageCodec/conversions.ts'
import { get_file_img_info } from '#services/imageCodec/pixels.ts'

import type { ImageWorkerReply, ImageWorkerRequest } from './imageWorker.ts'

let queue: Promise<unknown> = Promise.resolve()
let worker: Worker | undefined
/** Stays so for the life of the page: every further picture is taken as it is. */
let hasWorkerFailed = false

/**
 * Calls back once, in the order of the calls: with a smaller file of the same name and type, or with the
 * file itself when it is neither JPEG nor PNG, or when anything fails.
 */
export async function compressImage(file: File, callback: (file: File) => void): Promise<void> {
  try {
    await inTime(loadImageCodec(), CODEC_LIMIT_MS)
  } catch (error) {
    console.error(error)
    callback(file)
    return
  }
  const turn = queue
    .then(() => compress(file))
    .catch((error: unknown) => {
      console.error(error)
      return file
    })
  queue = turn
  void turn.then((result) => {
    if (queue === turn) endWorker()
    callback(result)
  })
}

const CODEC_LIMIT_MS = 20_000

/** The encoders are a large part of their own, loaded with the first picture. */
const loadImageCodec = async () => (await import('./imageWorker.ts?worker&inline')).default

async function compress(file: File): Promise<File> {
  if (file.type !== 'image/jpeg' && file.type !== 'image/png') throw new Error('not_png_jpg')
  if (await isAnimatedPng(file)) return file
  const { image_data: data, transparent } = await get_file_img_info(file)
  const id = generateUuid()
  let result = await ask({ id, type: transparent ? 'transparent_png' : 'mozjpeg', data })
  if (transparent) {
    result = await ask({ id, type: 'optipng', buffer: await encode(result, 'image/png') })
  }
  return get_file_from_array_buffer(await encode(result, file.type), file.type, file.name)
}

/** The worker gives pixels back when its encoder has failed. */
const encode = async (result: ImageWorkerReply['data'], type: string): Promise<ArrayBuffer> =>
  result instanceof ImageData ? blob_to_arrayBuffer(await imagedata_to_blob(result, type)) : result

async function ask(request: ImageWorkerRequest): Promise<ImageWorkerReply['data']> {
  if (hasWorkerFailed) throw new Error('the compression of pictures has failed before')
  const ImageWorker = await loadImageCodec()
  const asked = (worker ??= new ImageWorker())
  return new Promise((resolve, reject) => {
    asked.onmessage = ({ data: reply }: MessageEvent<ImageWorkerReply>) => {
      if (reply.id === request.id) resolve(reply.data)
      else reject(new Error('the answer is about another picture'))
    }
    asked.onerror = ({ message }) => {
      hasWorkerFailed = true
      reject(new Error(`the compression of pictures has failed: ${message}`))
    }
    asked.postMessage(request)
  })
}

function endWorker(): void {
  worker?.terminate()
  worker = undefined
}

/** Only an animated PNG has ACTL before its first pixels. Compressed as one picture, it would stand still. */
async function isAnimatedPng(file: File): Promise<boolean> {
  const bytes = new DataView(await file.arrayBuffer())
  // After the signature each chunk has its length, its name, its content and a checksum.
  for (let at = 8; at + 8 <= bytes.byteLength; at += 12 + bytes.getUint32(at)) {
    const name = bytes.getUint32(at + 4)
    if (name === ACTL) return true
    if (name === IDAT) return false
  }
  return false
}

const ACTL = 0x6163544c
const IDAT = 0x49444154
