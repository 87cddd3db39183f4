/** Between groups of blocks in the toolbox. */
export const TOOLBOX_GAP_SEPARATOR = '<sep gap="45"></sep>'

/** What blocks hold when they are taken out of the toolbox. */
export class BlockXmlRegistry {
  readonly xmlMap = new Map<string, { xml: string | string[]; notCached: boolean }>()

  /** Of several texts, each makes a block of its own. Uncached blocks are made anew at each opening. */
  insertBlockXML(type: string, xml: string | string[] = '', notCached = false): void {
    this.xmlMap.set(type, { xml, notCached })
  }
}

export const blockXmlRegistry = new BlockXmlRegistry()

/** From each block type to its XML in the toolbox. */
export const getBlockXMLRecord = (): Record<string, string> =>
  Object.fromEntries(
    Array.from(blockXmlRegistry.xmlMap, ([type, { xml, notCached }]) => [
      type,
      typeof xml === 'string'
        ? `<block type="${type}" uncache="${notCached}">${xml}</block>`
        : xml.map((item) => `<block type="${type}">${item}</block> <sep gap="15"></sep>`).join(''),
    ]),
  )
