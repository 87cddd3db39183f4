import { isMobileUserAgent } from '#base/platform.ts'
import { SCREEN_WIDTH } from '#work/widgetTypes.ts'

/**
 * A phone that shows all pages larger, as its owner has asked for, gives them less room: what an app has on the right
 * could not be seen or reached. The app already takes the whole width, so it stays as it is.
 */
export function keepPageWidth(): void {
  if (!isMobileUserAgent()) return
  fitPage()
  window.addEventListener('resize', fitPage)
}

function fitPage(): void {
  const { width } = document.documentElement.getBoundingClientRect()
  // A tab that has opened in the background may have none yet.
  if (!width || Math.abs(width - SCREEN_WIDTH) < 1) return
  const viewport = document.querySelector<HTMLMetaElement>('meta[name=viewport]')!
  viewport.content = viewport.content.replace(
    /width=([\d.]+)/,
    (_, asked: string) => `width=${(Number(asked) * SCREEN_WIDTH) / width}`,
  )
}
