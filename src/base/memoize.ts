/** Makes the result for each text once. */
export function memoize<Result>(make: (text: string) => Result): (text: string) => Result {
  const results = new Map<string, Result>()
  return (text) => {
    if (!results.has(text)) results.set(text, make(text))
    return results.get(text)!
  }
}
