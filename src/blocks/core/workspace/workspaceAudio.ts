import type { WorkspaceSvg } from './workspaceSvg.ts'

export interface WorkspaceAudio {
  load(sources: string[], name: string): void
  play(name: string, volume?: number): void
  preload(): void
}
export class WorkspaceAudio {
  readonly parent_workspace: WorkspaceSvg | undefined

  constructor(parent: WorkspaceSvg | undefined) {
    this.parent_workspace = parent
  }
}
