import { ElementDragger } from './elementDragger.ts'

export class WorkspaceCommentDragger extends ElementDragger {}
