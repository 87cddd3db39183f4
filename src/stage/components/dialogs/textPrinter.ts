import type { Text } from 'pixi.js'

import type { StageApp } from '#stage/stageApp.ts'

interface PrintTask {
  /** Where it is written. */
  printer: Text
  content: string
  id?: string
  on_start?: () => void
  on_update?: () => void
  on_complete?: () => void
}

const MS_PER_CHARACTER = 50

/** Writes texts letter by letter, one after the other: each waits until the one before is released. */
export class TextPrinter {
  readonly app: StageApp
  readonly #waiting: PrintTask[] = []
  #current: PrintTask | undefined
  /** Of the characters to show, with the fraction of the next one. */
  #index = 0

  constructor(app: StageApp) {
    this.app = app
  }

  add_task(task: PrintTask): void {
    this.#waiting.push(task)
    if (!this.#current) this.execute()
  }

  /** Makes room for the next text. */
  release(): void {
    this.#stopFrames()
    this.#current = undefined
    this.execute()
  }

  /** Writes the rest at once. */
  finish(): void {
    if (!this.#current) return
    this.#current.printer.text = this.#current.content
    this.stop()
  }

  /** Forgets all texts without a word. */
  clear(): void {
    this.#stopFrames()
    this.#current = undefined
    this.#waiting.length = 0
  }

  execute(): void {
    this.#current = this.#waiting.shift()
    if (!this.#current) return
    this.#index = 1
    this.app.add_frame_callback(this.#onFrame)
    this.#current.on_start?.()
  }

  stop(): void {
    this.#stopFrames()
    this.#current?.on_complete?.()
  }

  #stopFrames(): void {
    this.app.remove_frame_callback(this.#onFrame)
  }

  readonly #onFrame = (deltaTime: number) => {
    if (!this.#current) return
    const { printer, content, on_update } = this.#current
    if (printer.text.length >= content.length) return this.stop()
    printer.text = content.slice(0, Math.ceil(this.#index))
    this.#index += (deltaTime * 1000) / 60 / MS_PER_CHARACTER
    on_update?.()
  }
}
