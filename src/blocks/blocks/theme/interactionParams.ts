/** What the hand needs to know: lengths in the units of a workspace at scale 1, times in milliseconds. */
export const InteractionParams = {
  /** Squared, as is the next one: a drag begins beyond 2.24 pixels. */
  DRAG_RADIUS: 5,
  FLYOUT_DRAG_RADIUS: 10,
  /** How far a dragged connection looks for a partner. */
  SNAP_RADIUS: 48,
  /** The same while it has found one. */
  CONNECTING_SNAP_RADIUS: 68,
  /** How much nearer another partner must be to take its place. */
  CURRENT_CONNECTION_PREFERENCE: 20,
  BUMP_DELAY: 250,
  /** Length of the text on a collapsed block. */
  COLLAPSE_CHARS: 30,
  LONGPRESS: 750,
  /** A sound that follows another one sooner isn't played. */
  SOUND_LIMIT: 100,
}
export type InteractionParams = typeof InteractionParams
