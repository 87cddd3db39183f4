// A large screen shows the blocks in view first. The others follow once the page has been painted,
// or before that if anybody asks for them, presses, scrolls or types.
const HANDS = ['pointerdown', 'wheel', 'keydown'] as const

/** Long enough for what else comes with the screen. */
const PAUSE_MS = 50

let build: (() => void) | undefined

export function buildLater(rest: () => void): void {
  build = rest
  for (const name of HANDS) addEventListener(name, buildRest, { capture: true, passive: true })
  // The frame is painted after these callbacks.
  requestAnimationFrame(() => setTimeout(() => build === rest && buildRest(), PAUSE_MS))
}

export function buildRest(): void {
  const rest = build
  forgetRest()
  rest?.()
}

/** For another screen: nobody has changed this one meanwhile. */
export function forgetRest(): void {
  if (!build) return
  build = undefined
  for (const name of HANDS) removeEventListener(name, buildRest, { capture: true })
}
