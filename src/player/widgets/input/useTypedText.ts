import { useLayoutEffect, useRef } from 'react'

import { valueToText } from '#base/values.ts'
import type { WidgetRecord } from '#work/records.ts'

import { emitInputChange, getInputWidgetValue, setInputWidgetValue } from './inputOperations.ts'

/**
 * Keeps a text field and its record the same. The field isn't bound to the view's state: a text that
 * is set while the input method composes a word would tear the word apart.
 */
export function useTypedText({ id }: WidgetRecord) {
  const field = useRef<HTMLInputElement>(null)
  const isComposing = useRef(false)

  const showStoredText = () => {
    const text = valueToText(getInputWidgetValue(id))
    if (field.current && !isComposing.current) replaceText(field.current, text)
  }
  useLayoutEffect(showStoredText)

  return {
    ref: field,
    onInput() {
      setInputWidgetValue(id, field.current?.value)
      emitInputChange(id)
      // What a handler has put back to the text drawn last causes no new drawing.
      showStoredText()
    },
    onCompositionStart() {
      isComposing.current = true
    },
    onCompositionEnd() {
      isComposing.current = false
      // Some browsers tell of the last edit only after this.
      setTimeout(showStoredText)
    },
  }
}

/** The caret stays where it was, or at the end. */
function replaceText(field: HTMLInputElement, text: string): void {
  const { value, selectionStart: caret } = field
  if (value === text) return
  field.value = text
  const isInside = caret !== null && caret < value.length
  if (isInside && document.activeElement === field) field.setSelectionRange(caret, caret)
}
