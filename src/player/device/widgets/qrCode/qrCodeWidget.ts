import { toHex8Color } from '#base/colours.ts'
import { clampNumber } from '#base/numbers.ts'
import { toNumber } from '#base/values.ts'
import { InvisibleWidget, type WidgetInstanceProps } from '#player/runtime/widgetInstances.ts'

import { DEFAULT_MARGIN, MAX_MARGIN } from './qrCodeModel.ts'

/** How much of the picture may be covered. */
const qrErrorCorrectionLevels = new Map<unknown, 'L' | 'M' | 'Q' | 'H'>([
  ['7%', 'L'],
  ['15%', 'M'],
  ['25%', 'Q'],
  ['30%', 'H'],
])

const PICTURE_WIDTH = 300
const TOO_LONG_MESSAGE = 'The amount of data is too big to be stored in a QR Code'

export class QrCodeWidget extends InvisibleWidget {
  /** The latest picture, as a data address. */
  image = ''
  dark: unknown
  light: unknown
  margin: unknown
  errorCorrectionLevel: unknown

  constructor(props: WidgetInstanceProps) {
    super(props)
    this.dark = props.dark
    this.light = props.light
    this.margin = props.margin
    this.errorCorrectionLevel = props.errorCorrectionLevel
  }

  textToDataUrl(text: string): void {
    if (text) void this.#encode(text)
    else this.widgetError('textIsEmpty')
  }

  urlToDataUrl(text: string): void {
    this.textToDataUrl(text)
  }

  async #encode(text: string): Promise<void> {
    // Read now: the program may change them for its next code while the encoder loads.
    // The encoder reads no other form of a colour.
    const color = { dark: toHex8Color(this.dark), light: toHex8Color(this.light) }
    const errorCorrectionLevel = qrErrorCorrectionLevels.get(this.errorCorrectionLevel) ?? 'M'
    const margin = clampNumber(toNumber(this.margin ?? DEFAULT_MARGIN) || 0, 0, MAX_MARGIN)
    try {
      const { default: qrCode } = await import('qrcode')
      const { size } = qrCode.create(text, { errorCorrectionLevel }).modules
      this.image = await qrCode.toDataURL(text, {
        width: PICTURE_WIDTH,
        color,
        // The encoder counts it in squares of the code.
        margin: (margin * size) / (PICTURE_WIDTH - 2 * margin),
        errorCorrectionLevel,
      })
    } catch (failure) {
      this.image = ''
      const isTooLong = failure instanceof Error && failure.message === TOO_LONG_MESSAGE
      if (isTooLong) this.widgetError('tooLongText')
      return console.error('QR code encoding error', failure)
    }
    this.emit('onDataUrlSuccess', this.image)
  }
}
