// The page that lies over the camera's picture while the phone looks for a code.
import { createRoot, type Root } from 'react-dom/client'

import { DEFAULT_LOCALE, getMessage } from '#base/messages.ts'

import { BackIcon, ErrorIcon, LightIcon, PhotoIcon } from './scannerIcons.tsx'

import './scanner.css'

interface Preview {
  hasFailed: boolean
  isLightOn: boolean
  goBack: () => void
  choosePhoto: () => void
  switchLight: () => void
}

/**
 * At most one page exists at a time; undefined means that none is in the document.
 */
let page: { element: HTMLElement; root: Root } | undefined

/** Draws it anew when it is there already. */
export function showScannerPreview(preview: Preview): void {
  // Only the first call builds the container and hides the player. Later calls render into the
  // same root, so React updates the buttons in place.
  if (!page) {
    const element = document.body.appendChild(document.createElement('div'))
    element.id = 'SCANNER_PREVIEW_CONTAINER_ID'
    element.className = 'scanner'
    page = { element, root: createRoot(element) }
    // The camera's picture is behind the page.
    document.body.style.background = 'rgba(255, 255, 255, 0)'
    setPlayerOpacity('0')
  }
  page.root.render(<ScannerPreview {...preview} />)
}

/**
 * Can be called without an open page: the optional calls are skipped and the styles are reset
 * regardless. Clearing the inline background lets the stylesheet's own apply again.
 */
export function hideScannerPreview(): void {
  page?.root.unmount()
  page?.element.remove()
  page = undefined
  document.body.style.background = ''
  setPlayerOpacity('1')
}

/**
 * Opacity hides the player without unmounting it, so its state and layout survive the scan.
 */
function setPlayerOpacity(opacity: string): void {
  const player = document.getElementById('root')
  if (player) player.style.opacity = opacity
}

/**
 * A failure replaces only the moving line and the tip. The buttons stay, so the user can still go
 * back or choose a photo after the camera has failed.
 */
function ScannerPreview({ hasFailed, isLightOn, goBack, choosePhoto, switchLight }: Preview) {
  return (
    <>
      {hasFailed ? (
        <div className="scanner-error">
          <ErrorIcon />
          <p>网络不佳，二维码识别失败</p>
        </div>
      ) : (
        <>
          <div className="scanner-line" />
          <p className="scanner-tip">{getMessage(DEFAULT_LOCALE, 'ScanQrCode.tip')}</p>
        </>
      )}
      <button type="button" className="scanner-photo" aria-label="相册" onClick={choosePhoto}>
        <PhotoIcon />
      </button>
      <button type="button" className="scanner-back" aria-label="返回" onClick={goBack}>
        <BackIcon />
      </button>
      <button
        type="button"
        className="scanner-light"
        aria-label="手电筒"
        aria-pressed={isLightOn}
        onClick={switchLight}
      >
        <LightIcon isOn={isLightOn} />
      </button>
    </>
  )
}
