import { areFilesComing, countProjectChanges, editorStore } from '#editor/editor.ts'

/** Others have the shared work as it is, also before it is saved, but not the files that aren't in it yet. */
export function hasUnsavedChanges(): boolean {
  if (countProjectChanges() === givenUpCount) return false
  const { common, oTState } = editorStore.getState()
  if (!oTState.collWorkId) return common.isProjectModified
  return oTState.hasUnsentChanges || areFilesComing()
}

/** What `countProjectChanges` gave when somebody left the work without a save. */
let givenUpCount: number | undefined

/** So that neither the browser asks again, nor the next page offers them. The browser's "back" may still bring them. */
export function giveUpChanges(): void {
  givenUpCount = countProjectChanges()
  window.addEventListener('pageshow', () => (givenUpCount = undefined), { once: true })
}
