import type { BlockMembers, BlockSvg } from '../blocks/block/blockSvg.ts'

/** Reading and writing what makes a block differ from others of its type. */
export interface Mutator extends BlockMembers {
  mutationToDom(): Element | undefined
  domToMutation(mutation?: Element): void
}

type Extension = (this: BlockSvg) => void

export interface Extensions {
  register(name: string, extension: Extension): void
  register_mixin(name: string, mixin: object): void
  unregister(name: string): void
  register_mutator<T extends Mutator>(
    name: string,
    mixin: T & ThisType<BlockSvg & T>,
    after?: (this: BlockSvg & T) => void,
  ): void
  unregister_mutator(name: string): void
  apply(name: string, block: BlockSvg): void
  apply_mutator(name: string, block: BlockSvg): void
  build_tooltip_for_dropdown(name: string, tooltips: Record<string, string>): Extension
}
export class Extensions {}
