// Short answers of widgets to a press or an error. The widget's record says which one it plays.
import { darkenColor, fadeColor, isValidColor } from '#base/colours.ts'
import type { AnimationRecord } from '#work/records.ts'

/** The animation that a widget plays for an event; the empty text for none. */
export const getWidgetAnimation = (
  event: string,
  animations: AnimationRecord | undefined,
  mode?: string,
): string => animations?.[mode || 'defaultMode']?.[event] || ''

const running = new Map<string, Animation>()

/**
 * Begins from rest: what the widget plays already is taken back, also when no animation has the name.
 * The detail is an option's position from 0, or a colour.
 */
export function playWidgetAnimation(id: string, type: string, name: string, detail?: unknown) {
  resetWidgetAnimations(id)
  const widget = document.getElementById(id)
  const animation = widget && plays.get(`${type}.${name}`)?.(widget, detail)
  if (animation) running.set(id, animation)
}

/** Stops the widget's animation and puts it back to how it was before. */
export function resetWidgetAnimations(id: string): void {
  running.get(id)?.cancel()
  running.delete(id)
}

type Play = (widget: Element, detail: unknown) => Animation | undefined

const shake: Play = (widget) =>
  animate(widget.querySelector('input, textarea'), 300, {
    transform: [0, -4, 4, -2, 2, -1, 1, 0].map((x) => `translateX(${x}px)`),
    easing: 'linear',
  })

/** To a darker shade of the colour; without a colour nothing moves. */
const darken =
  (property: 'borderColor' | 'backgroundColor', shadeOf: (dark: string) => string | undefined) =>
  (widget: Element, colour: unknown) =>
    isValidColor(colour)
      ? animate(widget, 2000, { [property]: shadeOf(darkenColor(colour, 0.3)) })
      : undefined

const press = (target: Element | undefined, scale: number) =>
  animate(target, 300, {
    transform: ['scale(1)', `scale(${scale})`, 'scale(1)'],
    offset: [0, 1 / 3, 1],
  })

const plays = new Map<string, Play>([
  ['INPUT_WIDGET.borderColorEnhance', darken('borderColor', (dark) => dark)],
  [
    'INPUT_WIDGET.backgroundColorEnhance',
    darken('backgroundColor', (dark) => fadeColor(dark, 0.1)),
  ],
  ['INPUT_WIDGET.defaultContainedError', shake],
  ['INPUT_WIDGET.defaultOutlineError', shake],
  ['BUTTON_WIDGET.press', (widget) => press(widget, 0.9)],
  [
    'RADIO_WIDGET.buttonPress',
    (widget, position) => press(partOf(widget, 'radio-widget-button', position), 0.95),
  ],
  [
    'CHECKBOX_WIDGET.checkNormal',
    (widget, position) =>
      animate(partOf(widget, 'checkbox-widget-box', position)?.querySelector('svg'), 500, {
        transform: ['scale(0.8)', 'scale(1.2)'],
      }),
  ],
])

const partOf = (widget: Element, className: string, position: unknown) =>
  widget.getElementsByClassName(className)[Number(position)]

/** The end state stays until the next reset. */
const animate = (
  target: Element | null | undefined,
  duration: number,
  frames: PropertyIndexedKeyframes,
) => target?.animate({ easing: 'ease-out', ...frames }, { duration, fill: 'forwards' })
