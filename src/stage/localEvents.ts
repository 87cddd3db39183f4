import EventEmitter from 'eventemitter3'

// oxlint-disable-next-line typescript/no-explicit-any -- every event has a payload of its own
type Listener = (payload: any) => void

/** An object's own events, apart from the bus: "change", "destroy" and the like. */
export class LocalEvents {
  readonly #emitter = new EventEmitter()

  emit_event(name: string, payload?: unknown): void {
    this.#emitter.emit(name, payload)
  }

  add_listener(name: string, callback: Listener): void {
    this.#emitter.on(name, callback)
  }

  remove_listener(name: string, callback: Listener): void {
    this.#emitter.off(name, callback)
  }
}
