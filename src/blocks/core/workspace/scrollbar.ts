import type { Vec2 } from '../util/vec2.ts'
import type { WorkspaceMetrics } from './metrics.ts'
import type { ScrollbarPair } from './scrollbarPair.ts'
import type { WorkspaceSvg } from './workspaceSvg.ts'

export interface Scrollbar {
  set(offset: number): void
  resize(metrics?: WorkspaceMetrics): void
  set_origin(origin: Vec2): void
  set_visible(on: boolean): void
  is_visible(): boolean
  set_container_visible(on: boolean): void
  set_block_offset_by_view(offset: number): void
  dispose(): void
}
export class Scrollbar {
  readonly workspace: WorkspaceSvg

  constructor(
    workspace: WorkspaceSvg,
    _horizontal: boolean,
    _pair?: ScrollbarPair | boolean,
    _className?: string,
    _visible = true,
  ) {
    this.workspace = workspace
  }
}
