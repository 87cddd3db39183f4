/** Knows which of the page's timers are still to come. */
export class TimerHandler {
  timers: number[] = []

  constructor() {
    this.override_timer()
  }

  push(id: number): void {
    this.timers.push(id)
  }
  pop(id: number): void {
    const index = this.timers.indexOf(id)
    if (index >= 0) this.timers.splice(index, 1)
  }
  is_empty(): boolean {
    return this.timers.length === 0
  }
  show(): void {
    console.log(this.timers)
  }

  /** A timer whose third argument is true isn't counted. */
  override_timer(): void {
    // The browser refuses these without their window.
    const start = window.setTimeout.bind(window)
    const cancel = window.clearTimeout.bind(window)
    const tracked = (callback: () => void, delay?: number, ...rest: unknown[]): number => {
      const id = start(callback, delay, ...rest)
      if (rest[0] !== true) this.push(id)
      // This timer runs just after the tracked one.
      start(() => this.pop(id), delay)
      return id
    }
    window.setTimeout = tracked as typeof window.setTimeout
    window.clearTimeout = (id) => {
      cancel(id)
      if (typeof id === 'number') this.pop(id)
    }
  }
}
