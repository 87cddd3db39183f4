import type { WorkspaceElement } from '../../blocks/workspaceElement.ts'

export interface Clipboard {
  get_content(): Element | Element[] | undefined
  copy(element: WorkspaceElement): Element
  copy_all(elements: WorkspaceElement[]): Element[]
  duplicate(element: WorkspaceElement): Element
}
export class Clipboard {}
