import type { BlockSvg } from '#blocks/tamber.ts'

export const ADD = 'MUTATE_ADD_BUTTON'
export const REMOVE = 'MUTATE_REMOVE_BUTTON'

/** The "+" at the end of a block. */
export function appendAddButton(block: BlockSvg): void {
  block.append_dummy_input(ADD).append_field(block.mutation_add_factory(), ADD)
}

/** The "−" before the "+", unless it is there. */
export function appendRemoveButton(block: BlockSvg): void {
  if (block.get_input(REMOVE)) return
  block.append_dummy_input(REMOVE, ADD).append_field(block.mutation_remove_factory(), REMOVE)
}
