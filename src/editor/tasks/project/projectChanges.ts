// A save ends long after it has read the project. What changes meanwhile still has to be saved.

let changeCount = 0

/** Of the open project, since the page began. */
export const countProjectChanges = (): number => changeCount

export function noteProjectChange({ payload: isModified }: { payload: boolean }): void {
  if (isModified) changeCount++
}
