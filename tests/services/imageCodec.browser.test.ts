import { expect, test, vi } from 'vitest'

import {
  get_file_img_info,
  get_string_img_info,
  imagedata_to_blob,
  jpeg_encode,
  optipng_compress,
  quant_process,
  resize_image,
  set_path,
} from '#services/imageCodec/imageCodec.ts'
import { get_target_size } from '#services/imageCodec/pixels.ts'

/** Each pixel is one number, like 0xff0000ff for opaque red. */
function draw(width: number, height: number, colourOf: (x: number, y: number) => number) {
  const picture = new ImageData(width, height)
  const pixels = new DataView(picture.data.buffer)
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width; x++) pixels.setUint32((y * width + x) * 4, colourOf(x, y))
  }
  return picture
}

/** The matcher for equality takes half a minute for a photo. */
const hasPixelsOf = (some: ImageData, others: ImageData) =>
  some.data.length === others.data.length &&
  some.data.every((value, index) => value === others.data[index])

const coloursOf = ({ data }: ImageData) => new Set(new Uint32Array(data.buffer))

test('a picture of several strips is read whole, and one pixel makes it transparent', async () => {
  const colourOf = (x: number, y: number) => (((x % 251) << 24) | ((y % 241) << 16) | 0xff) >>> 0
  const opaque = draw(1500, 1600, colourOf)
  const read = await get_file_img_info(await imagedata_to_blob(opaque, 'image/png'))
  expect([read.transparent, read.type]).toEqual([false, 'image/png'])
  expect(hasPixelsOf(read.image_data, opaque)).toBe(true)

  opaque.data[opaque.data.length - 1] = 254
  const clear = await get_file_img_info(await imagedata_to_blob(opaque, 'image/png'))
  expect(clear.transparent).toBe(true)

  const noPicture = new Blob(['no picture'], { type: 'image/png' })
  await expect(get_file_img_info(noPicture)).rejects.toThrow("Couldn't decode image")
})

test('the type of a picture at an address comes from its header or its bytes', async () => {
  const noise = draw(20, 20, (x, y) => ((x * 5000 + y * 70_000) << 8) | 0xff)
  const blob = await imagedata_to_blob(noise, 'image/webp')
  const address = URL.createObjectURL(blob)
  expect(await get_string_img_info(address)).toMatchObject({ type: 'image/webp' })

  const pen = document.createElement('canvas').getContext('2d')!
  const data = pen.canvas.toDataURL('image/png')
  expect(await get_string_img_info(data)).toMatchObject({ type: 'image/png', transparent: true })
})

test.each([
  [
    [5000, 2500],
    [5000, 2500],
    [4096, 2048],
  ],
  [
    [2500, 5000],
    [2500, 5000],
    [2048, 4096],
  ],
  [
    [5000, 2500],
    [3000, 1500],
    [3000, 1500],
  ],
  [
    [5000, 2500],
    [0, 100],
    [5000, 2500],
  ],
  [
    [9000, 1],
    [9000, 1],
    [4096, 1],
  ],
])('a picture of %j, wanted in %j, gets %j', (picture, wanted, result) => {
  const size = ([width, height]: number[]) => ({ width: width!, height: height! })
  expect(get_target_size(size(picture), size(wanted))).toEqual(size(result))
})

test('a scaled picture keeps its colours, and one of the wanted size is itself', () => {
  const picture = draw(40, 20, () => 0x336699ff)
  expect(resize_image(picture, { width: 40, height: 20 })).toBe(picture)
  const small = resize_image(picture, { width: 10, height: 5 })
  expect([small.width, small.height, [...coloursOf(small)]]).toEqual([10, 5, [0xff996633]])
})

test('a drawing of many colours gets 256, clear pixels included, and its plain surfaces stay', async () => {
  const drawing = draw(300, 300, (x, y) => {
    if (y < 100) return 0
    if (y < 200) return 0xfefefeff
    return (((x % 256) << 24) | ((y % 256) << 16) | (0x40ff - (x % 200))) >>> 0
  })
  const reduced = await quant_process(drawing)
  expect(coloursOf(drawing).size).toBeGreaterThan(10_000)
  expect(coloursOf(reduced).size).toBeLessThanOrEqual(256)
  const surfaces = 300 * 200 * 4
  expect(reduced.data.slice(0, surfaces)).toEqual(drawing.data.slice(0, surfaces))

  const simple = draw(300, 1, (x) => (x % 256) * 0x1010100 + 0x80)
  expect(await quant_process(simple)).toBe(simple)
})

test('OptiPNG saves bytes, and no pixel changes', async () => {
  const picture = draw(100, 100, (x, y) => ((x * y) % 7) * 0x20202000 + 0xff)
  const png = await (await imagedata_to_blob(picture, 'image/png')).arrayBuffer()
  const smaller = await optipng_compress(png)
  expect(smaller.byteLength).toBeLessThan(png.byteLength * 0.8)
  const { image_data } = await get_file_img_info(new Blob([smaller]))
  expect(hasPixelsOf(image_data, picture)).toBe(true)
})

test('without its codec a picture stays as it is, and the next one finds the codec again', async () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const picture = draw(50, 50, () => 0x336699ff)
  const noPng = new ArrayBuffer(8)
  set_path('/nowhere/')
  expect(await jpeg_encode(picture)).toBe(picture)
  expect(await optipng_compress(noPng)).toBe(noPng)
  const texts = error.mock.calls.map(([text]) => text)
  expect(texts).toContain('init_jpeg_encode err, return origin data;')
  expect(texts).toContain('init_optipng_compress err, return origin data;')

  set_path('')
  const jpeg = await jpeg_encode(picture)
  const { image_data } = await get_file_img_info(new Blob([jpeg as ArrayBuffer]))
  expect([...image_data.data.slice(0, 3)].map((value) => Math.round(value / 16))).toEqual([
    3, 6, 10,
  ])
})
