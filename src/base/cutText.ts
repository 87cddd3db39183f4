/** What one sees as one character. Flags consist of two, and other emoji of many that marks join. */
const CHARACTER =
  /\p{Regional_Indicator}{2}|.(?:\p{M}|\p{Emoji_Modifier}|[\u{E0020}-\u{E007F}]|\u200D.)*/gsu

/** The first characters that have room in the length, without a part of an emoji at the end. */
export function cutText(text: string, length: number): string {
  if (text.length <= length) return text
  let end = 0
  for (const [character] of text.matchAll(CHARACTER)) {
    if (end + character.length > length) break
    end += character.length
  }
  return text.slice(0, end)
}
