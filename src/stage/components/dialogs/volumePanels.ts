// What the voice dialog shows while it records and plays: bars that move, and the time.
import { Container, Graphics, Text } from 'pixi.js'

import type { StageApp } from '#stage/stageApp.ts'

import { VOICE_CONTENT_TEXT_STYLE } from '../textStyles.ts'

interface VolumeBarOptions {
  /** Of the bars on each side. */
  count: number
  width: number
  gap: number
  min_height: number
  max_height: number
  color: number
}

const BAR_INTERVAL_MS = 120

/** Bars left and right of a gap, mirrored. */
class VolumeBar {
  readonly app: StageApp
  readonly shape = new Graphics()
  middle_gap = 0
  readonly #options: VolumeBarOptions
  /** From the outside to the middle. */
  readonly #heights: number[]
  #timer: ReturnType<typeof setInterval> | undefined

  constructor(app: StageApp, options: VolumeBarOptions) {
    this.app = app
    this.#options = options
    this.#heights = Array.from({ length: options.count }, () => options.min_height)
  }

  get width(): number {
    const { count, gap, width } = this.#options
    return (2 * count - 1) * gap + this.middle_gap + width
  }

  draw(): void {
    const { count, gap, width, max_height, color } = this.#options
    this.shape.clear()
    for (let index = 0; index < 2 * count; index++) {
      const isLeft = index < count
      const height = this.#heights[isLeft ? index : 2 * count - 1 - index]!
      const x = index * gap + (isLeft ? 0 : this.middle_gap)
      this.shape.roundRect(x, (max_height - height) / 2, width, height, width / 2)
    }
    this.shape.fill(color)
  }

  start(): void {
    this.stop()
    this.#timer = setInterval(() => {
      const { min_height, max_height } = this.#options
      this.#heights.forEach((_, index) => {
        this.#heights[index] = min_height + Math.random() * (max_height - min_height)
      })
      this.draw()
      this.app.render()
    }, BAR_INTERVAL_MS)
  }

  stop(): void {
    clearInterval(this.#timer)
  }
}

/** Minutes and seconds. */
export const formatSeconds = (seconds: number): string =>
  [Math.floor(seconds / 60), seconds % 60].map((part) => `${part}`.padStart(2, '0')).join(':')

class SecondCounter {
  readonly app: StageApp
  readonly text: Text
  #timer: ReturnType<typeof setInterval> | undefined

  constructor(app: StageApp, fill: string) {
    this.app = app
    this.text = new Text({ style: { ...VOICE_CONTENT_TEXT_STYLE, fill }, anchor: 0.5 })
    this.stop()
  }

  /** Tells each second that follows the first one, and shows the answer, if there is one. */
  start(first: number, textOf: (second: number) => string | undefined): void {
    this.stop()
    const start = Date.now() - first * 1000
    const show = (text: string) => {
      this.text.text = text
      this.app.render()
    }
    show(formatSeconds(first))
    this.#timer = setInterval(() => {
      const text = textOf(Math.round((Date.now() - start) / 1000))
      if (text !== undefined) show(text)
    }, 1000)
  }

  stop(): void {
    clearInterval(this.#timer)
    this.text.text = formatSeconds(0)
  }
}

export interface CountdownOptions {
  /** The seconds after which the time is up. */
  max_duration: number
  /** The second from which on the rest is counted down. */
  thresholds: number
}

interface Countdown extends CountdownOptions {
  prefix: string
  suffix: string
}

const RECORDER_BAR_HEIGHT = 65

export class RecorderVolumePanel {
  readonly container = new Container({ visible: false })
  readonly bar: VolumeBar
  readonly counter: SecondCounter
  readonly countdown: Countdown
  readonly #onTimeUp: () => void

  constructor(app: StageApp, countdown: Countdown, on_time_up: () => void) {
    this.bar = new VolumeBar(app, {
      ...{ count: 8, width: 7, gap: 15 },
      ...{ min_height: 10, max_height: RECORDER_BAR_HEIGHT, color: 0xff4455 },
    })
    this.counter = new SecondCounter(app, '#000000')
    this.countdown = countdown
    this.#onTimeUp = on_time_up
    this.container.addChild(this.bar.shape, this.counter.text)
  }

  /** Bars on both sides of a button, smaller where there is no room for them. */
  place(x: number, y: number, middle_gap: number, room: number): void {
    const { bar } = this
    bar.middle_gap = middle_gap
    bar.draw()
    const scale = Math.min(1, room / bar.width)
    bar.shape.scale.set(scale)
    bar.shape.position.set(x - (scale * bar.width) / 2, y - (scale * RECORDER_BAR_HEIGHT) / 2)
  }

  start_counter(): void {
    this.counter.start(1, (second) => {
      const { max_duration, thresholds, prefix, suffix } = this.countdown
      const left = max_duration - second
      if (left > 0) return second < thresholds ? formatSeconds(second) : `${prefix}${left}${suffix}`
      this.counter.stop()
      // The dialog may be gone after this.
      this.#onTimeUp()
      return undefined
    })
  }

  stop(): void {
    this.bar.stop()
    this.counter.stop()
  }
}

const BOX_WIDTH = 400
const BOX_HEIGHT = 50

export class PlayerVolumePanel {
  readonly container = new Container({ visible: false })
  readonly counter: SecondCounter
  readonly #bar: VolumeBar

  constructor(app: StageApp) {
    this.#bar = new VolumeBar(app, {
      ...{ count: 14, width: 3, gap: 8 },
      ...{ min_height: 5, max_height: 23, color: 0x1dc987 },
    })
    this.counter = new SecondCounter(app, '#ffffff')
    // The time stands between the bars.
    this.#bar.middle_gap = 70
    this.#bar.draw()
    const { shape, width } = this.#bar
    shape.position.set((BOX_WIDTH - width) / 2, (BOX_HEIGHT - 23) / 2)
    const box = new Graphics()
      .roundRect(0, 0, BOX_WIDTH, BOX_HEIGHT, 6)
      .fill(0x2cde98)
      .stroke({ width: 2, color: 0x11b87a })
      .circle(shape.x - 8, BOX_HEIGHT / 2, 2)
      .circle(shape.x + width + 8, BOX_HEIGHT / 2, 2)
      .fill(0xffffff)
    this.counter.text.position.set(BOX_WIDTH / 2, BOX_HEIGHT / 2)
    this.container.addChild(box, shape, this.counter.text)
  }

  /** As large as told, or smaller where the dialog has no room for it. */
  place(centre: number, y: number, room: number): void {
    this.container.scale.set(Math.min(1, room / BOX_WIDTH))
    this.container.position.set(centre - (BOX_WIDTH * this.container.scale.x) / 2, y)
  }

  start(): void {
    this.#bar.start()
    this.counter.start(0, formatSeconds)
  }

  stop(): void {
    this.#bar.stop()
    this.counter.stop()
  }
}
