/**
 * Reads the attributes of an opening tag with regular expressions and decodes the entities in
 * their values.
 */
const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

/** The attributes of the outermost element. The page's parser takes far longer, and needs a page. */
export function readMutationAttributes(xml: string): Record<string, string | undefined> {
  // Sticky: a match must begin where the last one ended, so reading stops at the end of the tag
  // and doesn't reach child elements.
  const attribute = /\s+([^\s=>]+)\s*=\s*(?:"([^"]*)"|'([^']*)')/y
  // Without an opening tag, reading starts at the end and finds nothing.
  attribute.lastIndex = /^\s*<[^\s/>]+/.exec(xml)?.[0].length ?? xml.length
  const attributes: Record<string, string> = {}
  for (let found = attribute.exec(xml); found; found = attribute.exec(xml)) {
    attributes[found[1]!] = unescapeXml(found[2] ?? found[3] ?? '')
  }
  return attributes
}

const unescapeXml = (text: string) =>
  text.replace(/&(?:#x([\da-f]+)|#(\d+)|(\w+));/gi, (entity, hex, decimal, name: string) => {
    if (name) return ENTITIES[name] ?? entity
    return String.fromCodePoint(hex ? parseInt(hex, 16) : Number(decimal))
  })
