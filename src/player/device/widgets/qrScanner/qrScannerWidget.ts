/*
 * Finds QR codes with the shell's camera or in a picture, and reports either way through
 * `onScanSuccess` or `onScanError`. A camera scan prepares the scanner, starts it and lays a page
 * over the camera's picture; that page can also switch to a chosen photo, which takes the same
 * path as `scanImage`. `#preview` is the shared state: while it is undefined, `#update` draws
 * nothing.
 */
import { isNativeShell } from '#base/platform.ts'
import { isResourceUrl } from '#base/urls.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'
import { getStore } from '#player/core/store.ts'
import { InvisibleWidget } from '#player/runtime/widgetInstances.ts'

import { getCameraChoosePhoto } from '../../phone/camera.ts'
import { ScanErrorCode, scanErrorText } from './scanErrors.ts'
import { hideScannerPreview, showScannerPreview } from './scannerPreview.tsx'

const scanner = () => shellPlugin('QRScanner')

/** What the page over the camera shows; nothing while it is closed. */
interface PreviewState {
  hasFailed: boolean
  isLightOn: boolean
}

export class QrScannerWidget extends InvisibleWidget {
  #preview: PreviewState | undefined

  scan(): void {
    if (!isNativeShell()) return this.widgetError('PlatformNotSupport')
    // Clears an earlier failure if the page is still open from the last scan; otherwise it does
    // nothing.
    this.#update({ hasFailed: false, isLightOn: false })
    const tellFailure = ({ code }: { code: number }) => {
      this.#update({ hasFailed: true })
      this.#tellError(code)
    }
    scanner().prepare((failure) => {
      if (failure) return tellFailure(failure)
      scanner().scan((scanFailure, content) => {
        if (scanFailure) return tellFailure(scanFailure)
        this.#close()
        this.emit('onScanSuccess', content)
      })
      scanner().show()
      // Has to be set before `#update`, which ignores changes while there is no preview. The empty
      // change then just draws the page.
      this.#preview = { hasFailed: false, isLightOn: false }
      this.#update({})
    })
  }

  scanImage(image: unknown): void {
    const record = getStore()
      .getState()
      .imageFileMap.get(image as string)
    void this.#read(isResourceUrl(image) ? image : (record?.cdnUrl ?? ''))
  }

  /**
   * The import stands inside the `try`, so a reader that fails to load ends in `onScanError`, as
   * an unreadable picture does.
   */
  async #read(address: string): Promise<void> {
    const { NOT_FOUND, UNEXPECTED_ERROR } = ScanErrorCode
    try {
      const { readQrCode } = await import('./readQrCode.ts')
      const content = await readQrCode(address)
      // Compared with undefined, since a code with an empty text is still a code.
      if (content === undefined) this.#tellError(NOT_FOUND)
      else this.emit('onScanSuccess', content)
    } catch (failure) {
      console.error('QR code reading error', failure)
      this.#tellError(UNEXPECTED_ERROR)
    }
  }

  #tellError(code: number): void {
    this.emit('onScanError', scanErrorText(code))
  }

  #update(changes: Partial<PreviewState>): void {
    // An answer may come when the user has gone back already.
    if (!this.#preview) return
    this.#preview = { ...this.#preview, ...changes }
    showScannerPreview({
      ...this.#preview,
      goBack: () => this.#close(),
      choosePhoto: () =>
        void getCameraChoosePhoto(async (address) => {
          // The camera is released before the photo is read; the result comes by event and needs
          // no page.
          this.#close()
          void this.#read(address ?? '')
        }),
      switchLight: () => this.#switchLight(),
    })
  }

  /**
   * Asks the shell for the real state instead of relying on `isLightOn`. A failure is emitted but
   * leaves the page in its scanning state.
   */
  #switchLight(): void {
    scanner().getStatus(({ lightEnabled }) => {
      const change = lightEnabled ? 'disableLight' : 'enableLight'
      scanner()[change]((failure) => {
        if (failure) this.#tellError(failure.code)
        else this.#update({ isLightOn: !lightEnabled })
      })
    })
  }

  /** Otherwise camera and light would stay on behind the page. */
  #close(): void {
    this.#preview = undefined
    scanner().disableLight()
    scanner().destroy()
    hideScannerPreview()
  }
}
