import { ElementDragger } from './elementDragger.ts'

export class BlockDragger extends ElementDragger {}
