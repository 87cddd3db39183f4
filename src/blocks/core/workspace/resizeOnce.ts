import type { WorkspaceSvg } from './workspaceSvg.ts'

/** Measures what the workspace holds once, after all that `work` does. */
export function resize_once<T>(workspace: WorkspaceSvg, work: () => T): T {
  if (!workspace.is_resizes_enabled()) return work()
  workspace.set_resizes_enabled(false)
  try {
    return work()
  } finally {
    workspace.set_resizes_enabled(true)
  }
}
