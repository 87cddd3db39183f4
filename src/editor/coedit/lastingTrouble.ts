const PATIENCE_MS = 30_000

/** People hear only of trouble that lasts, and once. Meanwhile the client helps itself. */
export class LastingTrouble {
  private timer?: ReturnType<typeof setTimeout> | undefined

  begin(question: string): void {
    this.timer ??= setTimeout(() => {
      if (confirm(question)) location.reload()
    }, PATIENCE_MS)
  }

  end(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }
}
