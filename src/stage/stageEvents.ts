import EventEmitter from 'eventemitter3'

import { StageError } from './stageResult.ts'

/** `target_id` names the source: a stage, a scene, an actor or a component. */
export interface StageEventPayload<Data = unknown> {
  target_id: string
  data?: Data
}

// oxlint-disable-next-line typescript/no-explicit-any -- every event has a payload of its own
type Listener = (payload: any) => void

/** One bus carries the events of all stages, so listeners look at `target_id` first. */
export class StageEvents {
  readonly #emitter = new EventEmitter()
  readonly #queue: [name: string, payload: unknown][] = []
  #disabled = 0

  disable(): void {
    this.#disabled += 1
  }

  enable(): StageError | undefined {
    if (this.#disabled <= 0) return new StageError('Do not use enable more than once')
    this.#disabled -= 1
    return undefined
  }

  is_enabled(): boolean {
    return this.#disabled === 0
  }

  add_listener(name: string, callback: Listener): void {
    this.#emitter.on(name, callback)
  }

  remove_listener(name: string, callback: Listener): void {
    this.#emitter.off(name, callback)
  }

  /** Runs the listeners before it returns. What is fired while the bus is disabled is lost. */
  fire(name: string, payload?: unknown): void {
    if (!this.is_enabled()) return
    this.#queue.push([name, payload])
    this.release()
  }

  /** Ends the drag of one object, without an id every drag of the page. */
  emit_break_event(id?: string): void {
    this.emit('break', id)
  }

  release(): void {
    for (let event = this.#queue.shift(); event; event = this.#queue.shift()) this.emit(...event)
  }

  /** Reaches the listeners while the bus is disabled, too. */
  emit(name: string, payload?: unknown): void {
    this.#emitter.emit(name, payload)
  }
}

export const stageEvents = new StageEvents()
