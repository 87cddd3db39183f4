import type { EventBinding, EventBindingEntry } from './eventBus.ts'

// Browsers ignore `preventDefault` of touches and wheels on the document without it.
const OPTIONS = { passive: false }
/** For browsers that don't say which mouse events they make from a touch. */
const TOUCH_ECHO_MS = 1000

export function add_listener(entry: EventBindingEntry): EventBindingEntry {
  entry.target.addEventListener(entry.name, entry.listener, OPTIONS)
  return entry
}
export function remove_listener({ target, name, listener }: EventBindingEntry): EventListener {
  target.removeEventListener(name, listener)
  return listener
}

/** Listens to a mouse event, and to touches by its twins. */
export function bind_with_touches(
  entry: EventBindingEntry,
  twins: string[],
  on_touch: (event: TouchEvent) => void,
): EventBinding {
  const binding: EventBinding = { original: add_listener(entry), additional: [] }
  const listener = (event: Event) => {
    on_touch(event as TouchEvent)
    if (!binding.original) return
    watch_touches(event)
    hear_mouse_only(binding, binding.original)
  }
  for (const name of twins) {
    binding.additional.push(add_listener({ target: entry.target, name, listener }))
  }
  return binding
}

/** After the first touch: from then on the browser tells each tap by mouse events, too. */
function hear_mouse_only(binding: EventBinding, original: EventBindingEntry): void {
  remove_listener(original)
  binding.original = undefined
  const listener = (event: Event) => {
    if (!is_echo_of_touch(event)) original.listener(event)
  }
  binding.additional.push(add_listener({ ...original, listener }))
}

function is_echo_of_touch(event: Event): boolean {
  const { sourceCapabilities: source } = event as { sourceCapabilities?: Source | null }
  return source ? source.firesTouchEvents : event.timeStamp - last_touch < TOUCH_ECHO_MS
}
interface Source {
  firesTouchEvents: boolean
}

let last_touch = -Infinity
const note_touch = ({ timeStamp }: Event) => {
  last_touch = timeStamp
}
function watch_touches(first: Event): void {
  if (last_touch === -Infinity) {
    for (const name of ['touchstart', 'touchend', 'touchcancel']) {
      window.addEventListener(name, note_touch, { capture: true, passive: true })
    }
  }
  note_touch(first)
}
