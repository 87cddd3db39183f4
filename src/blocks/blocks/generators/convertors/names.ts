/** Names with the ids by which blocks refer to them. */
export type NamePairs = readonly (readonly [name: string, id: string])[]

export const find_name = (pairs: NamePairs, id: string): string =>
  pairs.find((pair) => pair[1] === id)?.[0] || '?'
