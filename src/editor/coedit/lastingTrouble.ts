import { findSite } from '#base/loaders.ts'
import {
  closeConfirmDialog,
  openConfirmDialog,
  setProjectSaveProgressDialog,
  showCommonToastInfo,
} from '#editor/store/actions/creators.ts'
import { dispatchAndWait, dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'

const PATIENCE_MS = 30_000

/** People hear only of trouble that lasts, and once. Meanwhile the client helps itself. */
export class LastingTrouble {
  private timer?: ReturnType<typeof setTimeout> | undefined
  private saveCopy?: (() => void) | undefined

  begin(trouble: string): void {
    this.timer ??= setTimeout(() => void this.ask(trouble), PATIENCE_MS)
  }

  end(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    const { onConfirm } = editorStore.getState().common.confirmDialogInfo
    if (onConfirm && onConfirm === this.saveCopy) dispatchEditorAction(closeConfirmDialog())
  }

  private async ask(trouble: string): Promise<void> {
    const { timer } = this
    const isSiteThere = await findSite()
    if (this.timer !== timer) return
    const { common, oTState } = editorStore.getState()
    // The offer would take the place of a question that somebody is just answering.
    if (oTState.hasUnsentChanges && common.confirmDialogInfo.visible) this.beginAgain(trouble)
    else if (oTState.hasUnsentChanges) this.offerCopy(trouble)
    else if (!isSiteThere) this.beginAgain(trouble)
    else if (confirm(`${trouble}，是否刷新页面？`)) location.reload()
  }

  /** A page that is loaded anew shows what the service has: one's own changes aren't there yet. */
  private offerCopy(trouble: string): void {
    this.saveCopy = () => void this.trySavingCopy(trouble)
    dispatchEditorAction(
      openConfirmDialog({
        title: trouble,
        content: '你刚做的改动还没有同步，刷新页面就没有了。可以先保存一份副本，接着做。',
        allowText: '保存副本',
        cancelText: '再等等',
        onConfirm: this.saveCopy,
      }),
    )
  }

  private beginAgain(trouble: string): void {
    this.timer = undefined
    this.begin(trouble)
  }

  private async trySavingCopy(trouble: string): Promise<void> {
    dispatchEditorAction(setProjectSaveProgressDialog(true))
    try {
      await dispatchAndWait({ type: 'ASYNC_SAVE_PROJECT', payload: { isSaveAs: true } })
    } catch (error) {
      console.error(error)
      dispatchEditorAction({ type: 'ASYNC_CANCEL_SAVE_PROJECT' })
      const message = getEditorMessage('saveProject.failDialogTips1')
      dispatchEditorAction(showCommonToastInfo({ type: 'error', message }))
      this.beginAgain(trouble)
    }
    dispatchEditorAction(setProjectSaveProgressDialog(false))
  }
}
