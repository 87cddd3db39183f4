/*
 * Turns a failed program check into a single console entry that points to the faulty block, then
 * reports the console's state to analytics. The console is emptied before the entry is added, so
 * the order of the two dispatches matters.
 */
import { trackEvent } from '#base/analytics.ts'
import type { CodeCheckError } from '#editor/blocklang/checks/codeCheckError.ts'
import { appendMessageToConsole, clearConsoleMessage } from '#editor/store/actions/creators.ts'
import { dispatchEditorAction, editorStore } from '#editor/store/editorStore.ts'
import { getEditorMessage } from '#editor/store/getEditorMessage.ts'
import { selectConsoleMessages } from '#editor/store/selectors.ts'

/** In the editor's console, in place of what stood there. */
export function tellCodeFault(error: CodeCheckError): void {
  // The error's message serves as a message key, and its data are key and value pairs that fill
  // the placeholders. A fault without a block gets a blank id.
  const { screenId, blockId = '', data } = error
  const message = getEditorMessage(error.message, Object.fromEntries(data ?? []))
  dispatchEditorAction(clearConsoleMessage())
  dispatchEditorAction(appendMessageToConsole({ type: 'lintError', screenId, blockId, message }))
  reportConsoleDetail(message)
}

function reportConsoleDetail(errorMessage: string): void {
  const messages = selectConsoleMessages(editorStore.getState())
  const count = (...types: string[]) => messages.count(({ type }) => types.includes(type))
  trackEvent('ConsoleDetail', {
    errorCount: count('error', 'customError'),
    warningCount: count('warning'),
    errorMessage,
    warningMessage: '',
  })
}
