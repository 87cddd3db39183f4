import type { DropPreview } from './dropPreview.ts'

export interface InsertionMarkerManager extends DropPreview {
  /** Takes the grey markers out of the program; the next move shows them again. */
  take_down(): void
}
export class InsertionMarkerManager {}
