import { createRoot, type Root } from 'react-dom/client'

import { generateId } from '#base/ids.ts'

import { ConfirmDialog, type ConfirmDialogProps } from './ConfirmDialog.tsx'

interface QueuedDialog {
  id: string
  element: HTMLElement
  config: ConfirmDialogProps
}

/** Shows one confirm dialog at a time, in the order in which they were asked for. */
export class DialogQueue {
  readonly boxQueue: QueuedDialog[] = []
  currentBox: QueuedDialog | undefined
  readonly #roots = new Map<HTMLElement, Root>()

  /** Gives the dialog's id. Each is drawn on its own: content that reads a store brings its provider. */
  appendDialog(config: ConfirmDialogProps): string {
    const id = generateId('dialog')
    const element = document.createElement('div')
    element.id = id
    const thenOpenNext = (handler?: () => unknown) => async () => {
      await handler?.()
      // Unless another dialog has taken its place meanwhile: that one must not go unread.
      if (!this.currentBox || this.currentBox.id === id) this.openDialog()
    }
    this.boxQueue.push({
      id,
      element,
      config: {
        ...config,
        onConfirm: thenOpenNext(config.onConfirm),
        onCancel: thenOpenNext(config.onCancel),
        onClose: thenOpenNext(config.onClose),
      },
    })
    if (!this.currentBox) this.openDialog()
    return id
  }

  openDialog(): QueuedDialog | undefined {
    this.destroyCurrentBox()
    const dialog = this.boxQueue.shift()
    if (!dialog) return undefined
    const root = createRoot(dialog.element)
    root.render(<ConfirmDialog {...dialog.config} />)
    this.#roots.set(dialog.element, root)
    document.body.append(dialog.element)
    this.currentBox = dialog
    return dialog
  }

  /** The next one doesn't open by itself when the shown one is removed. */
  removeDialog(id: string): string {
    if (!id) return id
    if (this.currentBox?.id === id) {
      this.destroyCurrentBox()
      return id
    }
    const index = this.boxQueue.findIndex((dialog) => dialog.id === id)
    if (index >= 0) this.boxQueue.splice(index, 1)
    return id
  }

  destroyCurrentBox(): void {
    if (!this.currentBox) return
    this.destroyBox(this.currentBox.element)
    this.currentBox = undefined
  }

  destroyBox(element: HTMLElement): void {
    this.#roots.get(element)?.unmount()
    this.#roots.delete(element)
    element.remove()
  }
}

export const dialogQueue = new DialogQueue()
