import { useSelector } from 'react-redux'

import type { EditorState } from '#editor/editor.ts'

/** Something of the editor's state, also when it changes. */
export const useEditor = <Value>(select: (state: EditorState) => Value): Value =>
  useSelector(select)

/** What blocks ask the page to show. */
export const usePopUp = <Key extends keyof EditorState['block']>(key: Key) =>
  useEditor(({ block }) => block[key])
