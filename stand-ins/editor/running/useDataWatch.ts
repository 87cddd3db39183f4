import { useEffect, type RefObject } from 'react'

import { dispatchEditorAction } from '#editor/editor.ts'

import type { HostMessage } from '../../playing/report.ts'

/** Lets the editor's data watch follow the work that plays. Each run begins with the start values. */
export function useDataWatch(run: string, frame: RefObject<HTMLIFrameElement>): void {
  useEffect(() => {
    if (!run) return
    dispatchEditorAction({ type: 'RESET_DATA_WATCH_VALUE' })
    const newest = new Map<string, unknown>()
    const show = () => {
      for (const [id, value] of newest) {
        dispatchEditorAction({
          type: 'UPDATE_DATA_WATCH_VARIABLE_PROPERTY',
          payload: { id, property: 'value', value },
        })
      }
      newest.clear()
    }
    const collect = ({ source, data }: MessageEvent<HostMessage>) => {
      if (source !== frame.current?.contentWindow || data.type !== 'PLAYER_DATA_WATCH') return
      // A loop may change a variable hundreds of times in a moment.
      if (newest.size === 0) requestAnimationFrame(show)
      newest.set(data.data.id, data.data.value)
    }
    window.addEventListener('message', collect)
    return () => window.removeEventListener('message', collect)
  }, [run, frame])
}
