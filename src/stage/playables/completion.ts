/** Tells the end of each playback once, whoever notices it first. */
export class Completion {
  callback: (() => void) | undefined
  #isDue = false

  start(): void {
    this.#isDue = true
  }

  /** For a playback that can't end any more, when its starter knows that. */
  cancel(): void {
    this.#isDue = false
  }

  finish(): void {
    if (!this.#isDue) return
    // First, for the callback may start the next playback.
    this.#isDue = false
    this.callback?.()
  }
}
