import { createContext, useContext, useEffect, useState, type ReactNode } from 'react'

import { HotkeyRegistry, toKeyString, type HotkeySpec } from './hotkeyRegistry.ts'

/** Outside every scope nobody listens for the bindings. */
const HotkeyContext = createContext(new HotkeyRegistry())

interface HotkeyScopeProps {
  /** Hears the keys before the page's elements do. */
  useCapture?: boolean
  /** The whole page when there is none. */
  emitter?: EventTarget
  children?: ReactNode
}

/** Listens for the keys of all bindings in it. */
export function HotkeyScope({ useCapture = false, emitter, children }: HotkeyScopeProps) {
  const [registry] = useState(() => new HotkeyRegistry())
  useEffect(() => {
    const target = emitter ?? document
    const handleKey = (event: Event) => {
      const key = event as KeyboardEvent
      if (isTyping() || !registry.dispatch(toKeyString(key), key)) return
      event.stopImmediatePropagation()
      event.preventDefault()
    }
    target.addEventListener('keydown', handleKey, useCapture)
    return () => target.removeEventListener('keydown', handleKey, useCapture)
  }, [registry, emitter, useCapture])
  return <HotkeyContext.Provider value={registry}>{children}</HotkeyContext.Provider>
}

interface HotkeyBindingProps {
  keys: HotkeySpec
  /** False leaves the key to others. */
  callback: (event?: KeyboardEvent) => unknown
  disabled?: boolean
}

/** Shows nothing. */
export function HotkeyBinding({ keys, callback, disabled }: HotkeyBindingProps) {
  const registry = useContext(HotkeyContext)
  useEffect(() => {
    if (disabled) return
    const handler = { keys, callback }
    registry.addHandler(handler)
    return () => registry.removeHandler(handler)
  }, [registry, keys, callback, disabled])
  return null
}

function isTyping(): boolean {
  const focused = document.activeElement
  return Boolean(
    focused &&
    (['INPUT', 'TEXTAREA'].includes(focused.tagName) || focused.getAttribute('contenteditable')),
  )
}
