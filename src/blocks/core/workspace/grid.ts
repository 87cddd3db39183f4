import type { Options } from '../options/options.ts'

export interface Grid {
  should_snap(): boolean
  move_to(x: number, y: number): void
  get_spacing(): number
  get_pattern_id(): string
  dispose(): void
  update(): void
  set_scale(scale: number): void
  set_color(fill: string, line: string): void
}
export class Grid {
  readonly options: Options

  constructor(options: Options) {
    this.options = options
  }
}
