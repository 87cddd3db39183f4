// Editors of texts lie over the text that they change, and look like it.
import { SizeAdaptiveMode } from '#work/widgetTypes.ts'

const BOX_STYLES = [
  'alignItems',
  'backgroundColor',
  'borderRadius',
  'display',
  'flexDirection',
  'justifyContent',
  'paddingBottom',
  'paddingLeft',
  'paddingRight',
  'paddingTop',
] as const

const TEXT_STYLES = [
  'color',
  'fontFamily',
  'fontSize',
  'fontStyle',
  'fontWeight',
  'letterSpacing',
  'lineHeight',
  'textAlign',
  'wordBreak',
] as const

/** The stage may be scaled: the editor is, too. */
export function layOver(
  editor: HTMLElement,
  target: HTMLElement,
  sizeAdaptive: SizeAdaptiveMode,
): void {
  const boxStyle = getComputedStyle(target)
  const textStyle = getComputedStyle(target.firstElementChild ?? target)
  for (const name of BOX_STYLES) editor.style[name] = boxStyle[name]
  for (const name of TEXT_STYLES) editor.style[name] = textStyle[name]

  Object.assign(editor.style, { left: '0px', top: '0px', width: '100px' })
  const from = editor.getBoundingClientRect()
  const to = target.getBoundingClientRect()
  const scale = from.width / 100
  const { AUTO_WIDTH, AUTO_HEIGHT, AUTO_ALL } = SizeAdaptiveMode
  const isOneOf = (...modes: SizeAdaptiveMode[]) => modes.includes(sizeAdaptive)
  const inPixels = (length: number) => `${length / scale}px`
  Object.assign(editor.style, {
    left: inPixels(to.left - from.left),
    top: inPixels(to.top - from.top),
    // A text that just fits would get another line for a hundredth of a pixel.
    width: isOneOf(AUTO_WIDTH, AUTO_ALL) ? 'max-content' : inPixels(Math.ceil(to.width)),
    height: isOneOf(AUTO_HEIGHT, AUTO_ALL) ? 'auto' : inPixels(to.height),
  })
}

const isInput = (element: HTMLElement): element is HTMLInputElement | HTMLTextAreaElement =>
  element instanceof HTMLInputElement || element instanceof HTMLTextAreaElement

export const readTargetText = (target: HTMLElement): string =>
  isInput(target) ? target.value : (target.textContent ?? '')
