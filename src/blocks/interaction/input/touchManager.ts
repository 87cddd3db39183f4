/** Follows one finger, or the mouse, from its press to its release. */
export interface TouchManager {
  long_start(event: Event, gesture: object): void
  long_stop(): void
  clear_touch_identifier(): void
  should_handle_event(event: Event): boolean
  check_touch_identifier(event: Event): boolean
  set_client_from_touch(event: Event): void
  split_event_by_touches(event: Event): Event[]
}
export class TouchManager {
  /** From mouse events to their twins by touch; empty where there is no touch. */
  readonly TOUCH_MAP: Readonly<Record<string, string[] | undefined>> =
    'ontouchstart' in document.documentElement
      ? {
          mousedown: ['touchstart'],
          mousemove: ['touchmove'],
          mouseup: ['touchend', 'touchcancel'],
        }
      : {}
}
