import { type SyntheticEvent, useLayoutEffect, useRef } from 'react'

import type { SizeAdaptiveMode } from '#work/widgetTypes.ts'

import { openMultiLineEditor } from './multiLineEditor.ts'
import { openSingleLineEditor } from './singleLineEditor.ts'

import './textEditor.css'

interface TextEditOptions {
  /** Whether the editor grows with its text. */
  sizeAdaptive?: SizeAdaptiveMode
  /** For several lines only. */
  maxLength?: number
  isMultipleRow?: boolean
}

export interface TextEditRequest {
  /** The element on the page that shows the text. */
  target: HTMLElement
  callback: (text: string) => void
  options?: TextEditOptions
}

/** Opens with its first drawing: to edit again, or another text, draw it under another key. */
export function WidgetTextEditor(props: TextEditRequest) {
  const place = useRef<HTMLDivElement>(null)
  const request = useRef(props)
  useLayoutEffect(() => {
    const { options: { isMultipleRow = true } = {} } = request.current
    const open = isMultipleRow ? openMultiLineEditor : openSingleLineEditor
    return open(place.current!, request.current)
  }, [])
  // Presses and keys in the text must neither drag nor delete the widget around it.
  return <div ref={place} className="tovi-widget-editor" onPointerDown={keep} onKeyDown={keep} />
}

const keep = (event: SyntheticEvent) => event.stopPropagation()
