/** What variables may be called: Chinese and Latin letters, then digits and "_" too. */
export const isValidIdentifier = (text: string): boolean =>
  /^[\u4E00-\u9FA5A-Za-z][\u4E00-\u9FA5A-Za-z0-9_]*$/.test(text)

/** What titles of widgets lose. */
export const NAME_FORBIDDEN_CHARS_PATTERN = /[^A-Za-z0-9\u4E00-\u9FFF ()\uFF08\uFF09\-_.']/g

/** Cuts a text to a width in which Chinese characters count 2 and Latin ones 1. */
export function truncateByDisplayWidth(text: string, maxWidth: number): string {
  let width = 0
  let length = 0
  for (; length < text.length; length++) {
    width += text.charCodeAt(length) > 256 ? 2 : 1
    if (width > maxWidth) break
  }
  return text.slice(0, length)
}
