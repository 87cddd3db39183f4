import { dispatchEditorAction, formatIntlMessage } from '#editor/editor.ts'

export const showFailure = (message: string): void =>
  void dispatchEditorAction({
    type: 'SHOW_COMMON_TOAST_INFO',
    payload: { type: 'error', message },
  })

type Question = Parameters<typeof dispatchEditorAction<'OPEN_CONFIRM_DIALOG'>>[0]['payload']

/** One question at a time: a new one takes the place of the one before. */
export const ask = (question: Question): void =>
  void dispatchEditorAction({ type: 'OPEN_CONFIRM_DIALOG', payload: question })

/** Other things may name what goes. */
export const askToDelete = (title: string, content: string, onConfirm: () => void): void =>
  ask({ title, content, allowText: formatIntlMessage('delete'), isDangerous: true, onConfirm })
