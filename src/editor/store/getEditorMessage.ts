import { getMessage, type MessageValues } from '#base/messages.ts'

import { getEditorLanguage } from './editorStore.ts'

/** A text in the editor's language; the empty one for a key that nobody knows. */
export const getEditorMessage = (key: string, values?: MessageValues): string =>
  getMessage(getEditorLanguage(), key, values) ?? ''
