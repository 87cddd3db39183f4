import { dispatchEditorAction } from '#editor/editor.ts'
import { ToviAlert } from '#kit/surfaces/ToviAlert.tsx'

import { LogPanel } from '../../playing/LogPanel.tsx'
import type { BlockPlace, Report } from '../../playing/report.ts'
import { useEditor } from '../useEditor.ts'
import { DataWatch } from './DataWatch.tsx'

import './runReport.css'

interface Props {
  /** Of the work that plays. */
  report: Report | undefined
  clearLog: () => void
}

/** Below the blocks: what the running work tells, or why it doesn't run. */
export function RunReport({ report, clearLog }: Props) {
  const messages = useEditor(({ common }) => common.consoleMessages)
  if (!report && messages.size === 0) return null
  return (
    <section className="run-report">
      {messages.toArray().map(({ type, message, screenId, blockId }, index) => (
        <ToviAlert
          key={index}
          type={type === 'warning' ? 'info' : 'error'}
          showCloseIcon
          onClose={() => dispatchEditorAction({ type: 'CLEAR_CONSOLE_MESSAGE' })}
          message={
            <span>
              <span>{message}</span>
              {screenId && blockId && wayTo({ screenId, blockId })}
            </span>
          }
        />
      ))}
      {report && <DataWatch screenTitle={report.screenTitle} />}
      {report && <LogPanel lines={report.lines} clear={clearLog} wayTo={wayTo} />}
    </section>
  )
}

const wayTo = (payload: BlockPlace) => (
  <button
    type="button"
    onClick={() => dispatchEditorAction({ type: 'ASYNC_LOCATE_BLOCK_POSITION', payload })}
  >
    找到这个积木
  </button>
)
