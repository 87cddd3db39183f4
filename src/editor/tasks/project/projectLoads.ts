// Work that began for one project must not go on in the next one.

function createMark() {
  let count = 0
  return {
    note: () => {
      count++
    },
    /** Gives a function that tells whether it has been noted since. */
    follow: () => {
      const before = count
      return () => count !== before
    },
  }
}

/** Another project has come. Saved or loaded anew, a project stays the same. */
export const projectOpenings = createMark()

/** Another project is coming, or another version of this one: all its widgets are new. */
export const projectLoads = createMark()
