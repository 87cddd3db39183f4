/** What variables may be called: Chinese and Latin letters, then digits and "_" too. */
export const isValidIdentifier = (text: string): boolean =>
  /^[\u4E00-\u9FA5A-Za-z][\u4E00-\u9FA5A-Za-z0-9_]*$/.test(text)

/** What titles of widgets lose. */
export const NAME_FORBIDDEN_CHARS_PATTERN = /[^A-Za-z0-9\u4E00-\u9FFF ()\uFF08\uFF09\-_.']/g
