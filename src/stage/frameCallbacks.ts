export type FrameCallback = (deltaTime: number) => void

/** Runs callbacks in the order in which they came. One that throws doesn't stop the others. */
export class FrameCallbacks {
  readonly #callbacks = new Set<FrameCallback>()
  readonly #failed = new WeakSet<FrameCallback>()

  add(callback: FrameCallback): void {
    this.#callbacks.add(callback)
  }

  remove(callback: FrameCallback): void {
    this.#callbacks.delete(callback)
  }

  clear(): void {
    this.#callbacks.clear()
  }

  /** `deltaTime` is 1 for a frame of a sixtieth of a second. */
  run(deltaTime: number): void {
    for (const callback of this.#callbacks) this.attempt(callback, deltaTime)
  }

  /** Tells of each failing callback once, not sixty times a second. */
  attempt(callback: FrameCallback, deltaTime: number): void {
    try {
      callback(deltaTime)
    } catch (error) {
      if (!this.#failed.has(callback)) console.error('A frame of the stage failed', error)
      this.#failed.add(callback)
    }
  }
}
