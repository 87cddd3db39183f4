import { useCallback, useLayoutEffect, useRef } from 'react'

import { valueToText } from '#base/values.ts'
import { subscribeToWidget } from '#player/core/widgetChanges.ts'

import { emitInputChange, getInputWidgetValue, setInputWidgetValue } from './inputOperations.ts'

/**
 * Keeps a text field and its record the same, without a drawing for each letter. A text that is set
 * while the input method composes a word would tear the word apart: it waits for the word's end.
 */
export function useTypedText(id: string) {
  const field = useRef<HTMLInputElement>(null)
  const isComposing = useRef(false)

  const showStoredText = useCallback(() => {
    if (!field.current || isComposing.current) return
    replaceText(field.current, valueToText(getInputWidgetValue(id)))
  }, [id])
  useLayoutEffect(() => {
    showStoredText()
    return subscribeToWidget(id, showStoredText)
  }, [id, showStoredText])

  return {
    ref: field,
    onInput() {
      setInputWidgetValue(id, field.current?.value)
      emitInputChange(id)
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
  const { value } = field
  if (value === text) return
  const caret = field.selectionStart
  field.value = text
  const isInside = caret !== null && caret < value.length
  if (isInside && document.activeElement === field) field.setSelectionRange(caret, caret)
}
