import { editorStore, loadWork } from '#editor/editor.ts'

import { findWorkId } from './openWork.ts'
import { hasUnsavedChanges } from './unsavedChanges.ts'

/** The browser's "back" may show the page as it was left, though one has saved the work in another since. */
export const openNewerVersionAfterBack = (): void =>
  window.addEventListener('pageshow', ({ persisted }) => {
    if (persisted) openNewerVersion().catch(console.error)
  })

async function openNewerVersion(): Promise<void> {
  const workId = findWorkId()
  if (!workId) return
  const { data } = await loadWork(workId)
  const { project, oTState } = editorStore.getState()
  if (!data || data.kzb_url === project.kzbUrl) return
  // Friends who edit it together need no file.
  if (oTState.collWorkId || hasUnsavedChanges()) return
  // Opened in this page, it would take what one changes until it has come.
  location.reload()
}
