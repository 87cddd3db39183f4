import { isInputMethodKey } from '#kit/inputMethod.ts'

import { layOver, readTargetText } from './textPlace.ts'
import type { TextEditRequest } from './WidgetTextEditor.tsx'

/** Lets one type over the target until Enter or until the focus goes elsewhere. Gives what ends it before. */
export function openSingleLineEditor(
  place: HTMLElement,
  { target, callback, options: { sizeAdaptive = 0 } = {} }: TextEditRequest,
): () => void {
  const input = document.createElement('input')
  input.className = 'tovi-widget-editor-input'
  place.append(input)
  layOver(input, target, sizeAdaptive)
  input.value = readTargetText(target)
  target.style.opacity = '0'
  const focusing = setTimeout(() => {
    input.setSelectionRange(input.value.length, input.value.length)
    input.focus()
  })

  let isOpen = true
  const finish = () => {
    if (!isOpen) return
    isOpen = false
    target.style.opacity = '1'
    input.style.display = 'none'
    callback(input.value)
  }
  input.addEventListener('blur', finish)
  input.addEventListener('dblclick', () => input.select())
  input.addEventListener('keydown', (event) => {
    // Enter also ends the letters that become Chinese.
    if (event.key === 'Enter' && !isInputMethodKey(event)) input.blur()
  })

  return () => {
    clearTimeout(focusing)
    finish()
    input.remove()
  }
}
