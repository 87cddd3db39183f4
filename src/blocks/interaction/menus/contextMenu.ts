import type { WorkspaceElement } from '../../blocks/workspaceElement.ts'

export interface ContextMenuOption {
  text: string
  name: string
  enabled: boolean
  callback: () => void
  /** "block" or "workspace". */
  area?: string
}

export interface ContextMenuConfig {
  source: string
  options: ContextMenuOption[]
}

export interface ContextMenu {
  set_disabled(on: boolean): void
  show(event: MouseEvent, config: ContextMenuConfig | ContextMenuOption[], rtl?: boolean): void
  hide(): void
}
export class ContextMenu {
  /** The element whose menu is open. */
  current_block: WorkspaceElement | undefined
}
