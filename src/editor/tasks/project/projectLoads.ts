// Work that began for one project must not go on in the next one.

let loadCount = 0

/** Another project is coming, or another version of this one. */
export function noteProjectLoad(): void {
  loadCount++
}

/** Gives a function that tells whether the project of this moment has gone since. */
export function followProject(): () => boolean {
  const count = loadCount
  return () => loadCount !== count
}
