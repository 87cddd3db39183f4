import { editorStore } from '#editor/editor.ts'

import { finishTyping } from '../controls/finishTyping.ts'
import { openInstead } from './openInstead.ts'
import { giveUpChanges, hasUnsavedChanges } from './unsavedChanges.ts'

export function askBeforeLeaving(): void {
  window.addEventListener('beforeunload', () => finishTyping())
  // Another listener: what has just been typed at shared blocks counts only when the first one is over.
  window.addEventListener('beforeunload', (event) => {
    if (hasUnsavedChanges() || editorStore.getState().common.saving) event.preventDefault()
  })
  window.addEventListener('click', askAtLink)
}

/**
 * Links ask by themselves: browsers on iPads don't tell a page that one leaves it, and the question of others offers no
 * save.
 */
function askAtLink(event: MouseEvent): void {
  const link = (event.target as Element).closest<HTMLAnchorElement>('a:not([target], [download])')
  const isForOtherWindow = event.ctrlKey || event.metaKey || event.shiftKey
  if (!link || isForOtherWindow || !hasUnsavedChanges()) return
  event.preventDefault()
  void openInstead(() => {
    giveUpChanges()
    location.assign(link.href)
  })
}
