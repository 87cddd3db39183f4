import type { PoseAttributes } from '../stages/stageModel.ts'

/** What shows where the brush is. */
export const BrushCursorShape = { ARROW: 'ARROW', CIRCLE: 'CIRCLE', NONE: 'NONE' } as const
export type BrushCursorShape = (typeof BrushCursorShape)[keyof typeof BrushCursorShape]

export interface BrushAttributes extends PoseAttributes {
  /** "#" and six digits from the editor, eight from programs. */
  color?: string
  penSize?: number
  /** What the program asked for: drawing lifts the pen in between. */
  isPenDown?: boolean
  cursorShape?: BrushCursorShape
  /** When it drew last, in milliseconds since the epoch. */
  updateAt?: number
}

export const MIN_PEN_SIZE = 1
export const MAX_PEN_SIZE = 50

export const hasCursor = ({ cursorShape = BrushCursorShape.NONE }: BrushAttributes): boolean =>
  cursorShape !== BrushCursorShape.NONE
