import { BrowserAdapter, DOMAdapter } from 'pixi.js'

// The renderer measures texts with the letters of the page's language. A canvas outside the page would
// draw those of another one, which may be wider: the end of the text would be cut off.
DOMAdapter.set({
  ...BrowserAdapter,
  createCanvas: (width, height) => {
    const canvas = BrowserAdapter.createCanvas(width, height) as HTMLCanvasElement
    canvas.lang = document.documentElement.lang
    return canvas
  },
})

/** How the stage's components write. Families are tried in the order of the list. */
export const ACTOR_BUBBLE_TEXT_STYLE = {
  fontFamily: ['PingFangSC-Medium', 'Microsoft YaHei', 'sans-serif'],
  fontSize: 26,
  fill: '#666666',
  wordWrap: true,
  wordWrapWidth: 208,
  breakWords: true,
  lineHeight: 36,
}
