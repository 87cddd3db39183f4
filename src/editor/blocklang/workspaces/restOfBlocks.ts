// A large screen shows the blocks in view first. The others follow once the page has been painted,
// or before that if anybody looks for a block, presses, scrolls or types.
import type { WorkspaceSvg } from '#blocks/tamber.ts'

const HANDS = ['pointerdown', 'wheel', 'keydown'] as const

/** Long enough for what else comes with the screen. */
const PAUSE_MS = 50

let awaited: { workspace: WorkspaceSvg; build: () => void } | undefined

export function buildLater(workspace: WorkspaceSvg, build: () => void): void {
  forgetRest()
  const rest = { workspace, build }
  awaited = rest
  workspace.make_rest = buildRest
  for (const name of HANDS) addEventListener(name, buildRest, { capture: true, passive: true })
  // The frame is painted after these callbacks.
  requestAnimationFrame(() => setTimeout(() => awaited === rest && buildRest(), PAUSE_MS))
}

export function buildRest(): void {
  const rest = awaited
  forgetRest()
  rest?.build()
}

/** For another screen: nobody has changed this one meanwhile. */
export function forgetRest(): void {
  if (!awaited) return
  awaited.workspace.make_rest = undefined
  awaited = undefined
  for (const name of HANDS) removeEventListener(name, buildRest, { capture: true })
}
