/** The ids of the fonts that a rich text names in its classes, each once. */
export function extractRichTextFonts(content: unknown): string[] {
  if (typeof content !== 'string') return []
  const fontIds = Array.from(content.matchAll(/ql-font-(\w*)/g), ([, fontId = '']) => fontId)
  return [...new Set(fontIds)]
}
