import { dispatchEditorAction } from '#editor/editor.ts'

import { ToviAlert } from '#kit/surfaces/ToviAlert.tsx'

import { DataPanel } from '../playing/DataPanel.tsx'
import { LogPanel } from '../playing/LogPanel.tsx'
import type { Report } from '../playing/report.ts'
import { useEditor } from './useEditor.ts'

interface Props {
  /** Of the work that plays. */
  report: Report | undefined
  clearLog: () => void
}

/** Below the blocks: what the running work tells, or why it doesn't run. */
export function RunReport({ report, clearLog }: Props) {
  const messages = useEditor(({ common }) => common.consoleMessages)
  const names = useVariableNames()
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
              {message}
              {screenId && blockId && (
                <button type="button" onClick={() => locate(screenId, blockId)}>
                  找到这个积木
                </button>
              )}
            </span>
          }
        />
      ))}
      {report && <DataPanel report={{ ...report, values: withNames(report.values, names) }} />}
      {report && <LogPanel lines={report.lines} clear={clearLog} />}
    </section>
  )
}

/** The packaged work knows its variables by their ids alone. */
function useVariableNames(): Map<string, string> {
  const project = useEditor((state) => state.project)
  const lists = [
    project.globalVariableList,
    project.globalArrayList,
    project.globalObjectList,
    ...project.screens
      .toArray()
      .flatMap((screen) => [
        screen.primitiveVariables,
        screen.arrayVariables,
        screen.objectVariables,
      ]),
  ]
  return new Map(lists.flat().map(({ id, name }) => [id, name]))
}

const withNames = (values: Report['values'], names: Map<string, string>): Report['values'] =>
  new Map([...values].map(([id, value]) => [id, { ...value, name: names.get(id) ?? value.name }]))

const locate = (screenId: string, blockId: string) =>
  dispatchEditorAction({ type: 'ASYNC_LOCATE_BLOCK_POSITION', payload: { screenId, blockId } })
