/*
 * Times `compressImage` against decoding and encoding the same file with the browser's own means.
 * `comparePictures` makes a comparison that keeps its file, the latest result of each side and the
 * longest pause of each run. `remark` reads all of these, so both sides have to run before it. The
 * pictures are painted from formulas without chance, and only when a comparison first needs its
 * file.
 */
import { compressImage } from '#editor/tasks/resources/imageQueue.ts'

import { timed, type Comparison } from '../comparison.ts'

const kilobytes = ({ size }: Blob) => `${Math.round(size / 1000).toLocaleString('en')} KB`

/**
 * Makes a promise of the callback. The quality counts for JPEG, while PNG has no loss and ignores
 * it.
 */
const encode = (canvas: HTMLCanvasElement, type: string, quality?: number) =>
  new Promise<Blob>((resolve) => canvas.toBlob((blob) => resolve(blob!), type, quality))

/** Between two frames: so long the page hears and shows nothing. */
async function longestPause(work: () => Promise<unknown>): Promise<number> {
  let longest = 0
  let last = performance.now()
  let request = requestAnimationFrame(function frame(now) {
    // A script that holds the page also holds back the next frame, so the widest gap between
    // frames shows the longest hold.
    longest = Math.max(longest, now - last)
    last = now
    request = requestAnimationFrame(frame)
  })
  await work()
  // `request` is renewed in each frame, so this cancels the one still waiting and ends the chain.
  cancelAnimationFrame(request)
  return longest
}

function comparePictures(
  what: string,
  type: string,
  wanted: number,
  paint: () => HTMLCanvasElement,
): Comparison {
  let original: File | undefined
  let ours: Blob
  let bare: Blob
  const pauses: number[] = []
  // `??=` leaves its right side alone once there is a file, so painting and encoding happen before
  // the first run only.
  const open = async () =>
    (original ??= new File([await encode(paint(), type, 0.92)], 'picture', { type }))
  return {
    what,
    against: "the browser's own decoder and encoder",
    wanted,
    async ours() {
      const file = await open()
      return timed(async () => {
        const compress = async () => {
          ours = await new Promise((resolve) => void compressImage(file, resolve))
        }
        pauses.push(await longestPause(compress))
      })
    },
    async bare() {
      const file = await open()
      return timed(async () => {
        const bitmap = await createImageBitmap(file)
        const canvas = document.createElement('canvas')
        canvas.width = bitmap.width
        canvas.height = bitmap.height
        canvas.getContext('2d')!.drawImage(bitmap, 0, 0)
        bare = await encode(canvas, type, 0.75)
      })
    },
    remark() {
      // The median of the longest pauses: 40, 90 and 60 are sorted to 40, 60, 90 and give 60. For
      // an even number it takes the upper of the middle two.
      const pause = pauses.sort((a, b) => a - b)[pauses.length >> 1]!
      const sizes = `${kilobytes(original!)} become ${kilobytes(ours)} : ${kilobytes(bare)}`
      return `${sizes}; the page stands still for ${Math.round(pause)} ms at most`
    },
  }
}

/** Hills in the evening, with the grain of a small camera. */
function paintPhoto(): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: 4000, height: 3000 })
  const pen = canvas.getContext('2d')!
  const picture = pen.createImageData(canvas.width, canvas.height)
  const { data, width } = picture
  let random = 1
  for (let pixel = 0; pixel < data.length; pixel += 4) {
    // Four bytes make a pixel: byte 24,000 is pixel 6000, with x = 2000 and y = 1.5, as y keeps
    // its fraction.
    const x = (pixel / 4) % width
    const y = pixel / 4 / width
    // A fixed chain of numbers from 1, so the grain is the same in every run. The product stays
    // far below 2 ** 53 and thus exact.
    random = (random * 16807) % 2147483647
    const grain = (random % 17) - 8
    // The waves add up to 369 at most, so the ridge stays between 1131 and 1869 of 3000 rows.
    const ridge = 1500 + 300 * Math.sin(x / 500) + 60 * Math.sin(x / 61) + 9 * Math.sin(x / 7)
    const leaves = y > ridge ? 30 * Math.sin(x / 5 + Math.sin(y / 9) * 4) * Math.sin(y / 6) : 0
    // Sums outside 0 to 255 are clamped by the array itself.
    data[pixel] = (y > ridge ? 70 : 240 - y / 20) + leaves + grain
    data[pixel + 1] = (y > ridge ? 100 : 120 + y / 15) + leaves + grain
    data[pixel + 2] = (y > ridge ? 50 : 90 + y / 30) + leaves / 2 + grain
    data[pixel + 3] = 255
  }
  pen.putImageData(picture, 0, 0)
  return canvas
}

/** Shaded balls on nothing. */
function paintDrawing(): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width: 800, height: 600 })
  const pen = canvas.getContext('2d')!
  for (let ball = 0; ball < 40; ball++) {
    // The remainders scatter the balls without chance: ball 4 lies at (44, 28) with a radius of
    // 58.
    const x = (ball * 211) % 800
    const y = (ball * 157) % 600
    const radius = 30 + ((ball * 37) % 60)
    const shade = pen.createRadialGradient(x - radius / 3, y - radius / 3, 0, x, y, radius)
    shade.addColorStop(0, `hsl(${ball * 47}, 80%, 85%)`)
    shade.addColorStop(1, `hsl(${ball * 47}, 70%, 45%)`)
    pen.fillStyle = shade
    pen.beginPath()
    // 7 is more than a full turn of 2π, so the circle closes.
    pen.arc(x, y, radius, 0, 7)
    pen.fill()
  }
  return canvas
}

export const photo = comparePictures(
  'compressing a photo of 12 megapixels',
  'image/jpeg',
  10,
  paintPhoto,
)

export const drawing = comparePictures(
  'compressing a drawing of 800 by 600 pixels with transparency',
  'image/png',
  40,
  paintDrawing,
)
