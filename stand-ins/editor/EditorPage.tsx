import { useEffect, useReducer, useRef, useState } from 'react'

import { dispatchEditorAction } from '#editor/editor.ts'

import { Phone } from '../playing/Phone.tsx'
import { usePlayedWork } from '../playing/usePlayedWork.ts'
import { BlocksHint } from './BlocksHint.tsx'
import { BlockPopUps } from './BlockPopUps.tsx'
import { Card } from './Card.tsx'
import { Library, type LibraryTab } from './Library.tsx'
import { Notices } from './Notices.tsx'
import { PageIcons } from './PageIcons.tsx'
import { RunReport } from './RunReport.tsx'
import { saveWork } from './saveWork.ts'
import { ScreenDesign } from './ScreenDesign.tsx'
import { TopBar } from './TopBar.tsx'
import { useDataWatch } from './useDataWatch.ts'
import { useDroppedFiles } from './useDroppedFiles.ts'
import { useEditor } from './useEditor.ts'
import { useToolbox } from './useToolbox.ts'
import { WidgetTray } from './WidgetTray.tsx'

export function EditorPage() {
  const isOpen = useEditor(({ common }) => common.isProjectFinishedOpen)
  const frame = useRef<HTMLIFrameElement>(null)
  const [restarts, restart] = useReducer((count: number) => count + 1, 0)
  const { address, playedAt } = usePreview()
  const { played, clearLog } = usePlayedWork(address, playedAt + restarts, frame)
  useDataWatch(played.run, frame)
  const [panel, setPanel] = useState<'card' | LibraryTab>()
  useAutoSave()
  useToolbox()
  useDroppedFiles(setPanel)

  // Whoever turns to the blocks wants to see them.
  useEffect(() => {
    const blocks = document.getElementById('blocks')!
    const close = () => setPanel(undefined)
    blocks.addEventListener('pointerdown', close, { capture: true })
    return () => blocks.removeEventListener('pointerdown', close, { capture: true })
  }, [])
  const openCard = () => setPanel('card')
  const closePanel = () => setPanel(undefined)

  return (
    <>
      <PageIcons />
      <TopBar openLibrary={() => setPanel('images')} />
      <BlocksHint />
      <aside className="stage">
        <Phone
          played={played}
          frame={frame}
          restart={restart}
          tools={<WidgetTray onChoose={openCard} />}
        >
          {isOpen && <ScreenDesign onChoose={openCard} />}
        </Phone>
        {isOpen && panel === 'card' && !address && <Card close={closePanel} />}
        {isOpen && panel && panel !== 'card' && (
          <Library tab={panel} setTab={setPanel} close={closePanel} />
        )}
      </aside>
      <RunReport report={played.work && played.report} clearLog={clearLog} />
      <BlockPopUps />
      <Notices />
      {!isOpen && <div className="cover">正在打开…</div>}
    </>
  )
}

/** Where the compiled work lies while it plays. */
function usePreview() {
  const id = useEditor(({ project }) => project.id)
  const isPlaying = useEditor(({ project }) => project.playing)
  const playedAt = useEditor(({ project }) => project.playedAt)
  const address = isPlaying ? `/editor/service/compile?id=${encodeURIComponent(id)}` : undefined
  return { address, playedAt }
}

function useAutoSave() {
  const isAsked = useEditor(({ common }) => common.collAutoSave)
  useEffect(() => {
    if (!isAsked) return
    void saveWork({ isAutoSave: true })
    dispatchEditorAction({ type: 'SET_COLL_AUTO_SAVE', payload: false })
  }, [isAsked])
}
