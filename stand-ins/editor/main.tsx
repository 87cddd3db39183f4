// The page in which people build apps. The real one is the maker's: this one takes its place here, and
// gets all of the editor from the same module.
import { createRoot } from 'react-dom/client'
import { Provider } from 'react-redux'

import { askForPicturesWhenOnline } from '#base/latePictures.ts'
import { dispatchAndWait, editorStore, startBlockEditor, startEditor } from '#editor/editor.ts'

import './editor.css'
import { keepCopiedBlocks } from './blocks/keepCopiedBlocks.ts'
import { keepPastedLines } from './controls/keepPastedLines.ts'
import { guardDoubleClicks } from './doubleClicks.ts'
import { EditorPage } from './EditorPage.tsx'
import { guardUnsavedWork } from './unsaved/guardUnsavedWork.ts'
import { readUser } from './user.ts'
import { askBeforeLeaving } from './work/askBeforeLeaving.ts'
import { openNewerVersionAfterBack } from './work/comeBack.ts'
import { openWorkOfAddress } from './work/openWork.ts'
import { saveByKey } from './work/saveWork.ts'

startEditor()
const workspace = startBlockEditor(document.getElementById('blocks')!)
// Newcomers look for the blocks of their button, and wouldn't unfold anything.
workspace.get_toolbox()?.find_node_by_name('toolbox-widget')?.set_expanded(true)
// Unlike the blocks, which are drawn.
document.querySelector('.tamberToolboxDiv')?.setAttribute('translate', 'yes')
createRoot(document.getElementById('editor')!).render(
  <Provider store={editorStore}>
    <EditorPage />
  </Provider>,
)
askForPicturesWhenOnline()
askBeforeLeaving()
openNewerVersionAfterBack()
saveByKey()
keepCopiedBlocks()
keepPastedLines()
guardDoubleClicks()
guardUnsavedWork()
void dispatchAndWait({ type: 'ASYNC_SET_USER_INFO', payload: readUser() }).then(openWorkOfAddress)
