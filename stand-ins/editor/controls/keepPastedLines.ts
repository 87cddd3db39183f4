/** How slides and texts of a Mac break a line within a paragraph. Apps would show a box in its place, or nothing. */
const SOFT_BREAKS = /[\v\u2028\u2029]/g

export function keepPastedLines(): void {
  document.addEventListener('paste', (event) => {
    const pasted = event.clipboardData!.getData('text/plain')
    const text = pasted.replace(SOFT_BREAKS, '\n')
    if (text === pasted) return
    // Older versions of Firefox can't do that in fields: there the text comes as it is.
    if (document.execCommand('insertText', false, text)) event.preventDefault()
  })
}
