type Callback<Value> = (value: Value) => void
type EventName = string | number

/** Callbacks by event name, each once, called in the order in which they came. */
// oxlint-disable-next-line typescript/no-explicit-any -- every event has a payload of its own
export class SimpleEmitter<Value = any> {
  readonly #callbacks = new Map<EventName, Set<Callback<Value>>>()

  addEventListener(event: EventName, callback: Callback<Value>): void {
    const callbacks = this.#callbacks.get(event) ?? new Set()
    this.#callbacks.set(event, callbacks.add(callback))
  }

  /** Without a callback it removes all of the event. */
  removeEventListener(event: EventName, callback?: Callback<Value>): void {
    const callbacks = this.#callbacks.get(event)
    if (callback) callbacks?.delete(callback)
    if (!callback || !callbacks?.size) this.#callbacks.delete(event)
  }

  emit(event: EventName, value?: Value): void {
    // A copy: a callback may add and remove others.
    for (const callback of [...(this.#callbacks.get(event) ?? [])]) callback(value as Value)
  }
}
