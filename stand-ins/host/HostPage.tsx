import { useReducer, useRef } from 'react'

import { SavedWorks } from '../editor/topBar/SavedWorks.tsx'
import { DataPanel } from '../playing/DataPanel.tsx'
import { LogPanel } from '../playing/LogPanel.tsx'
import { Phone } from '../playing/Phone.tsx'
import { usePlayedWork } from '../playing/usePlayedWork.ts'
import { EditorLinks } from './EditorLinks.tsx'
import { SampleList } from './SampleList.tsx'
import { SampleSheet } from './SampleSheet.tsx'
import { useChoice } from './useChoice.ts'

export function HostPage({ ownWorks }: { ownWorks: string[] }) {
  const { choices, chosen, choose } = useChoice(ownWorks)
  const [starts, restart] = useReducer((count: number) => count + 1, 1)
  const frame = useRef<HTMLIFrameElement>(null)
  const { played, clearLog } = usePlayedWork(chosen.address, starts, frame)
  return (
    <main>
      <header>
        <h1>Tovi</h1>
        <EditorLinks />
        <SavedWorks />
        <SampleList choices={choices} chosen={chosen} choose={choose} />
      </header>
      <Phone played={played} frame={frame} restart={restart} />
      <aside>
        <DataPanel report={played.report} />
        <LogPanel lines={played.report.lines} clear={clearLog} />
      </aside>
      <SampleSheet choices={choices} chosen={chosen} choose={choose} restart={restart} />
    </main>
  )
}
