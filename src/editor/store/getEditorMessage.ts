import { getMessage, type MessageValues } from '#base/messages.ts'
import type { EditorMessageId } from '#base/messages/editorMessages.ts'

import { getEditorLanguage } from './editorStore.ts'

/**
 * A text in the editor's language; the empty one for a key that nobody knows. The compiler checks the keys
 * that stand in the code, and lets pass those that are known only when it runs.
 */
export const getEditorMessage = <Key extends string>(
  key: string extends Key ? Key : EditorMessageId,
  values?: MessageValues,
): string => getMessage(getEditorLanguage(), key, values) ?? ''
