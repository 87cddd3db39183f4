import type { RuntimeData } from './runtimeData.ts'

/** Smaller changes of the distance add up. */
const STEP = 0.08

/** Loads its library only now, since few pages ask for pinching. */
export async function start_pinch_zoom(data: RuntimeData): Promise<void> {
  data.is_pinch_on = true
  const { default: Hammer } = await import('hammerjs')
  // The editor may have been closed and opened again since.
  if (!data.pinched_element?.isConnected) {
    data.hammer_manager?.destroy()
    data.hammer_manager = undefined
    data.pinched_element = document.querySelector<SVGElement>('.tamberSvg') ?? undefined
    if (!data.pinched_element) return
    data.hammer_manager = new Hammer.Manager(data.pinched_element)
    data.pinch_recognizer = new Hammer.Pinch()
  }
  detach(data)
  if (!data.is_pinch_on) return
  data.hammer_manager?.add(data.pinch_recognizer!)
  data.hammer_manager?.on('pinch', data.pinch_listener)
  data.hammer_manager?.on('pinchend', data.pinchend_listener)
}

export function stop_pinch_zoom(data: RuntimeData): void {
  data.is_pinch_on = false
  detach(data)
}

function detach(data: RuntimeData): void {
  const { hammer_manager, pinch_recognizer } = data
  if (!hammer_manager || !pinch_recognizer) return
  hammer_manager.remove(pinch_recognizer)
  hammer_manager.off('pinch', data.pinch_listener)
  hammer_manager.off('pinchend', data.pinchend_listener)
}

export function zoom_by_pinch(data: RuntimeData, scale: number): void {
  const workspace = data.workspace_db.current
  if (!workspace) return
  workspace.cancel_current_gesture()
  const change = scale - data.before_scale
  if (Math.abs(change) <= STEP) return
  workspace.mark_focused()
  workspace.zoom_center(change > 0 ? 0.5 : -0.5)
  data.before_scale = scale
}

/** For workspaces without pinch zoom. A thumb may rest beside the blocks, or on them while one takes a new one. */
export function cancel_on_second_finger(data: RuntimeData): void {
  const areas = ['.tamberSvg, .tamberBlockDragSurface', '.tamberFlyout']
  const editor = data.workspace_db.current?.get_parent_svg().parentElement
  editor?.addEventListener('touchmove', ({ touches }) => {
    const targets = Array.from(touches).map(({ target }) => target as Element)
    const has_several = (area: string) => targets.filter((one) => one.closest(area)).length > 1
    if (areas.some(has_several)) data.workspace_db.current?.cancel_current_gesture()
  })
}
