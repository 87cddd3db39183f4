// Apart from the widget: the reader is larger than the rest of the player.
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader'
// Inside the script, for a page that was opened from a file can fetch nothing.
import readerAddress from 'zxing-wasm/reader/zxing_reader.wasm?url&inline'

import { loadImage } from '#base/files.ts'

const overrides = { locateFile: () => readerAddress }

/** The text of the picture's QR code; nothing when it has none. */
export async function readQrCode(address: string): Promise<string | undefined> {
  // Without this a picture of another host can be drawn but not read.
  const image = Object.assign(new Image(), { crossOrigin: 'anonymous' })
  const pixels = drawOnWhite(await loadImage(image, address))
  prepareZXingModule({ overrides })
  const [code] = await readBarcodes(pixels, { formats: ['QRCode'], maxNumberOfSymbols: 1 })
  return code?.text
}

/** What is transparent would count as black. */
function drawOnWhite(image: HTMLImageElement): ImageData {
  const canvas = document.createElement('canvas')
  const { naturalWidth: width, naturalHeight: height } = image
  Object.assign(canvas, { width, height })
  const pen = canvas.getContext('2d')
  if (!pen) throw new Error(`no room to draw ${width} by ${height} pixels`)
  pen.fillStyle = 'white'
  pen.fillRect(0, 0, width, height)
  pen.drawImage(image, 0, 0)
  return pen.getImageData(0, 0, width, height)
}
