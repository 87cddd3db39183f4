import { BrowserAdapter, DOMAdapter } from 'pixi.js'

/**
 * The renderer measures texts with the letters of the page's language. A canvas outside the page would
 * draw those of another one, which may be wider: the end of the text would be cut off.
 */
export function drawLettersOfPage(): void {
  DOMAdapter.set({
    ...BrowserAdapter,
    createCanvas: (width, height) => {
      const canvas = BrowserAdapter.createCanvas(width, height) as HTMLCanvasElement
      canvas.lang = document.documentElement.lang
      return canvas
    },
  })
}
