import type { BlockDefinition } from '#blocks/tamber.ts'

import { type BlockCode, readBlockCode } from './blockCode.ts'
import { type BlockProfileRegistry, blockProfileRegistry } from './profiles.ts'
import {
  type BlockSnippet,
  type BlockSnippetGenerator,
  getBlockSnippetGenerator,
} from './snippetHost.ts'
import { type BlockXmlRegistry, blockXmlRegistry } from './toolboxXml.ts'

/** All of one block. */
interface BlockEntry {
  type: string
  /** Missing where the library defines the block. */
  definition?: Omit<BlockDefinition, 'type'>
  /**
   * What the block's inputs hold when it is taken out of the toolbox. Of several texts each makes a
   * block of its own. Missing for blocks that the toolbox never offers.
   */
  toolbox?: string | string[] | (() => string)
  /** Made anew whenever the toolbox opens: the first options of its drop-downs may have changed. */
  notCached?: boolean
  /** Missing where the library knows the code. */
  code?: (block: BlockCode) => BlockSnippet
}

export interface BlockDeclareGroup {
  setBlockGroupProfile(profiles: BlockProfileRegistry): void
  setBlockGroupXML?(xmls: BlockXmlRegistry): void
  setBlockGroupSnippet?(host: BlockSnippetGenerator): void
  /** Anything else, such as mutators. */
  setBlockGroupExtra?(): void
}

export const blockGroup = (
  entries: readonly BlockEntry[],
  setBlockGroupExtra?: () => void,
): BlockDeclareGroup => ({
  setBlockGroupProfile(profiles) {
    for (const { type, definition } of entries) {
      if (definition) profiles.insertBlockProfile(type, { type, ...definition })
    }
  },
  setBlockGroupXML(xmls) {
    for (const { type, toolbox, notCached } of entries) {
      if (toolbox === undefined) continue
      xmls.insertBlockXML(type, typeof toolbox === 'function' ? toolbox() : toolbox, notCached)
    }
  },
  setBlockGroupSnippet(host) {
    for (const { type, code } of entries) {
      if (!code) continue
      host.insertBlockSnippetGenerator(type, (json, id) => code(readBlockCode(host, json, id)))
    }
  },
  ...(setBlockGroupExtra && { setBlockGroupExtra }),
})

/** Of two entries for one block type the later one counts. */
export function registerBlockGroups(...groups: BlockDeclareGroup[]): void {
  for (const group of groups) {
    group.setBlockGroupProfile(blockProfileRegistry)
    group.setBlockGroupSnippet?.(getBlockSnippetGenerator())
    group.setBlockGroupXML?.(blockXmlRegistry)
    group.setBlockGroupExtra?.()
  }
}
