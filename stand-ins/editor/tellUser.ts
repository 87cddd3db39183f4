import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'

export const showFailure = (message: string): void =>
  void dispatchEditorAction({
    type: 'SHOW_COMMON_TOAST_INFO',
    payload: { type: 'error', message },
  })

/** Other things may name what goes. */
export const askToDelete = (title: string, content: string, onConfirm: () => void): void =>
  void dispatchEditorAction({
    type: 'OPEN_CONFIRM_DIALOG',
    payload: {
      title,
      content,
      allowText: formatIntlMessage('delete'),
      isDangerous: true,
      onConfirm,
    },
  })
