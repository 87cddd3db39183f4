const TEXT_INPUTS = ['text', 'number', 'email', 'password', 'search', 'tel', 'url']

/** Other than in the rest of the library, a click with the control key is none on a Mac. */
export const is_right_button = ({ button }: MouseEvent): boolean => button === 2

/** False for text areas: one drags a comment by its text while one doesn't type there. */
export const is_target_input = ({ target }: Event): boolean =>
  target instanceof HTMLInputElement
    ? TEXT_INPUTS.includes(target.type)
    : target instanceof HTMLElement && target.isContentEditable

/** Neither the page nor the browser does anything more about it. */
export function no_event(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}
