/** An element with a text to show under the resting pointer. */
export type TooltipElement = Element & { tooltip?: string | (() => string) }

export interface Tooltip {
  create_dom(): void
  bind_mouse_event(element: TooltipElement): void
  get_element(): TooltipElement | undefined
  hide(): void
}
export class Tooltip {}
