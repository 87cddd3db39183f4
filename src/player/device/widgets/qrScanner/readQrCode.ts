// Apart from the widget: the reader is larger than the rest of the player.
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
// Inside the script, for a page that was opened from a file can fetch nothing.
import readerAddress from 'zxing-wasm/reader/zxing_reader.wasm?url&inline'

import { loadImage } from '#base/files.ts'

const overrides = { locateFile: () => readerAddress }

/** A photo of the phone takes seconds at full size: most codes are found in a smaller copy. */
const LONGEST_SIDES = [1600, Infinity]

/** The text of the picture's QR code; nothing when it has none. */
export async function readQrCode(address: string): Promise<string | undefined> {
  // Without this a picture of another host can be drawn but not read.
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous' })
  const { naturalWidth, naturalHeight } = await loadImage(image, address)
  prepareZXingModule({ overrides })
  const scales = LONGEST_SIDES.map((side) =>
    Math.min(1, side / Math.max(naturalWidth, naturalHeight)),
  )
  for (const scale of new Set(scales)) {
    const pixels = drawOnWhite(image, scale)
    const [code] = await readBarcodes(pixels, { formats: ['QRCode'], maxNumberOfSymbols: 1 })
    if (code) return code.text
  }
  return undefined
}

/** What is transparent would count as black. */
function drawOnWhite(image: HTMLImageElement, scale: number): ImageData {
  const width = Math.ceil(image.naturalWidth * scale)
  const height = Math.ceil(image.naturalHeight * scale)
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pen = canvas.getContext('2d', { willReadFrequently: true })
  if (!pen) throw new Error(`no room to draw ${width} by ${height} pixels`)
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, width, height)
  pen.drawImage(image, 0, 0, width, height)
  return pen.getImageData(0, 0, width, height)
}
