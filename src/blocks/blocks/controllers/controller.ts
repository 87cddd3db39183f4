import type { ControllerType, EColorControllerFormat } from '#blocks/core/enumerations.ts'
import type { FieldNumber } from '../fields/fieldNumber.ts'

/** The panel that helps to choose a number. */
export interface ControllerOption {
  type: ControllerType
  left_text?: string
  right_text?: string
  color_format?: EColorControllerFormat
  /** The channel that the field holds: "R", "G", "B", "H", "S", "V" or "A". */
  line?: string
}

export interface Controller {
  show(field: FieldNumber, option: ControllerOption): void
  hide(): void
  update_value(value: number): void
}
export abstract class Controller {}
