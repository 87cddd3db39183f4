import { cutText } from '#base/cutText.ts'
import { rateLimit } from '#base/rateLimit.ts'

import { layOver, readTargetText } from './textPlace.ts'
import type { TextEditRequest } from './WidgetTextEditor.tsx'

/** Lets one type over the target until the focus goes elsewhere. Gives what ends it before. */
export function openMultiLineEditor(
  place: HTMLElement,
  { target, callback, options: { sizeAdaptive = 0, maxLength = Infinity } = {} }: TextEditRequest,
): () => void {
  const box = document.createElement('div')
  box.className = 'tovi-widget-editor-div'
  box.contentEditable = 'plaintext-only'
  place.append(box)
  layOver(box, target, sizeAdaptive)
  let reported = readTargetText(target)
  writeText(box, reported)
  target.style.opacity = '0'
  const focusing = setTimeout(() => focusEnd(box))

  const report = () => {
    const text = readText(box)
    if (text === reported) return
    reported = text
    callback(text)
  }
  // The observer also hears when the box is hidden: a box of fixed size changes only then.
  const sizeWatch = new ResizeObserver(rateLimit(report, REPORT_INTERVAL_MS))
  sizeWatch.observe(box)

  const cut = () => {
    const text = readText(box)
    if (text.length <= maxLength) return
    writeText(box, cutText(text, maxLength))
    focusEnd(box)
  }
  // Chinese is typed in letters first, and these may be more.
  box.addEventListener('input', (event) => (event as InputEvent).isComposing || cut())
  box.addEventListener('compositionend', cut)
  box.addEventListener('dblclick', () => getSelection()?.selectAllChildren(box))
  const hide = () => {
    target.style.opacity = '1'
    box.style.display = 'none'
  }
  box.addEventListener('blur', hide)

  return () => {
    clearTimeout(focusing)
    sizeWatch.disconnect()
    report()
    hide()
    box.remove()
  }
}

const REPORT_INTERVAL_MS = 60

// An editable box shows an empty last line only when another line feed follows. Whoever empties that line
// gets a <br> for it.
const readText = (box: HTMLElement) =>
  [...box.childNodes]
    .map((node) => (node.nodeName === 'BR' ? '\n' : node.textContent))
    .join('')
    .replace(/\n$/, '')

function writeText(box: HTMLElement, text: string): void {
  box.textContent = text.endsWith('\n') ? `${text}\n` : text
}

function focusEnd(box: HTMLElement): void {
  box.focus()
  // Behind the last line feed the first letter of a Chinese word would stay.
  const place = box.firstChild ?? box
  getSelection()?.collapse(place, readText(box).length)
}
