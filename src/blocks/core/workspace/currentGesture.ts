import type { Gesture } from '../../interaction/input/gesture.ts'
import type { WorkspaceSvg } from './workspaceSvg.ts'

/** The gesture that the event belongs to: a press begins one. */
export function find_gesture(workspace: WorkspaceSvg, event: MouseEvent): Gesture | undefined {
  const starts = event.type === 'mousedown' || event.type === 'touchstart'
  const { current_gesture_ } = workspace
  if (current_gesture_) {
    if (!starts || !current_gesture_.has_started()) return current_gesture_
    current_gesture_.cancel()
    return undefined
  }
  if (starts) workspace.current_gesture_ = workspace.gesture_factory({ event, workspace })
  return workspace.current_gesture_
}
