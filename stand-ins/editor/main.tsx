// The page in which people build apps. The real one is the maker's: this one takes its place here, and
// gets all of the editor from the same module.
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'

import { dispatchEditorAction, editorStore, startBlockEditor, startEditor } from '#editor/editor.ts'

import './editor.css'
import { EditorPage } from './EditorPage.tsx'
import { openWorkOfAddress } from './openWork.ts'
import { askBeforeLeaving } from './saveWork.ts'
import { user } from './user.ts'

startEditor()
startBlockEditor(document.getElementById('blocks')!)
dispatchEditorAction({ type: 'SET_USER_INFO', payload: user })
createRoot(document.getElementById('editor')!).render(
  <Provider store={editorStore}>
    <EditorPage />
  </Provider>,
)
askBeforeLeaving()
void openWorkOfAddress()
