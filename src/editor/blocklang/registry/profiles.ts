import type { BlockDefinition } from '#blocks/tamber.ts'

export class BlockProfileRegistry {
  readonly profileMap = new Map<string, BlockDefinition>()

  insertBlockProfile(type: string, definition: BlockDefinition): void {
    this.profileMap.set(type, definition)
  }
}

export const blockProfileRegistry = new BlockProfileRegistry()

export const getBlockProfileList = (): BlockDefinition[] => [
  ...blockProfileRegistry.profileMap.values(),
]
