import { isNativeShell, isWebPlatform } from '#base/platform.ts'
import { settings } from '#base/settings.ts'
import { HTTP_URL_PATTERN } from '#base/urls.ts'
import { SCREEN_HEIGHT, SCREEN_WIDTH } from '#work/widgetTypes.ts'

export interface WebViewAttributes {
  url?: string
  refreshTimestamp?: number
  /** The page can be seen but not used. */
  disabled?: boolean
}

export const WEB_VIEW_SIZE_RANGE = {
  minWidth: 40,
  maxWidth: SCREEN_WIDTH,
  minHeight: 40,
  maxHeight: SCREEN_HEIGHT,
}

/** Beginnings of the addresses that refuse to be framed by a page; the phone app shows them. */
const webviewRefusedUrl = settings.unframedHosts.flatMap((host) => [
  `https://${host}`,
  `https://www.${host}`,
])

export const isInvalidUrl = (url: string): boolean => !HTTP_URL_PATTERN.test(url)

export const isRefusedUrl = (url: string): boolean =>
  isWebPlatform() && webviewRefusedUrl.some((beginning) => url.startsWith(beginning))

/** Browsers show no plain http page inside the editor's secure one. */
export const isHttpBlocked = (url: string): boolean => url.startsWith('http://') && !isNativeShell()
