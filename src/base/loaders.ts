// What the page fetches late. What can't be loaded rejects.
import { cssUrl } from './cssUrl.ts'
import { inTime } from './timing.ts'

const PATIENCE_MS = 10_000

/** For parts of the build that one can do without: nobody waits for ever when one gets no answer. */
export const loadPart = <Part>(part: Promise<Part>): Promise<Part> => inTime(part, PATIENCE_MS)

/** Without the site a reload would only lead away from the page. */
export async function findSite(): Promise<boolean> {
  try {
    await inTime(fetch(location.href, { method: 'HEAD', cache: 'no-store' }), 5000)
    return true
  } catch {
    return false
  }
}

export async function loadFontFace(family: string, address: string): Promise<void> {
  const font = await new FontFace(family, cssUrl(address)).load()
  document.fonts.add(font)
}

export const loadScript = (address: string): Promise<void> =>
  loadInHead(Object.assign(document.createElement('script'), { src: address }))

export const loadStylesheet = (address: string): Promise<void> =>
  loadInHead(Object.assign(document.createElement('link'), { rel: 'stylesheet', href: address }))

const loadInHead = (element: HTMLElement) =>
  new Promise<void>((resolve, reject) => {
    element.addEventListener('load', () => resolve())
    element.addEventListener('error', () => {
      element.remove()
      reject(new Error(`can't load ${element.getAttribute('src') ?? element.getAttribute('href')}`))
    })
    document.head.append(element)
  })
