import type { SimplifiedWorkspaceComment } from './simplifiedComment.ts'

export interface SimplifiedCommentBubble {
  show(comment: SimplifiedWorkspaceComment): void
  hide(): void
}
export class SimplifiedCommentBubble {}
