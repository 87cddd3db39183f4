import type { DropPreview } from './dropPreview.ts'

export interface DraggedConnectionManager extends DropPreview {}
export class DraggedConnectionManager {}
