import type { Scrollbar } from './scrollbar.ts'
import type { WorkspaceSvg } from './workspaceSvg.ts'

export interface ScrollbarPair {
  h_scroll: Scrollbar | undefined
  v_scroll: Scrollbar | undefined
  set_container_visible(on: boolean): void
  resize(): void
  set(x: number, y: number): void
  set_block_offset_by_view(x: number, y: number): void
  dispose(): void
}
export class ScrollbarPair {
  readonly workspace: WorkspaceSvg

  constructor(workspace: WorkspaceSvg, _visible = true) {
    this.workspace = workspace
  }
}
