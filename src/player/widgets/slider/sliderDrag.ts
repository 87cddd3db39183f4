// How a handle is dragged, by fingers and by the mouse.
import type { RuntimeMessageId } from '#base/messages.ts'
import { isAndroidUserAgent, isQQBrowser } from '#base/platform.ts'
import { runtimeLog } from '#player/core/runtimeLog.ts'
import { getWidgetAttributes } from '#player/runtime/widgetAccess.ts'

import { isFromTouch } from '../shared/clicks.ts'
import { onMouseUp } from '../shared/fingers.ts'
import { fractionOf, stopNear, type SliderAttributes, type SliderStop } from './sliderModel.ts'
import {
  emitSliderWidgetChange,
  emitSliderWidgetEndToSlide,
  emitSliderWidgetStartToSlide,
  getSliderWidgetValue,
  setSliderWidgetValue,
} from './sliderOperations.ts'

interface Slider {
  id: string
  element: HTMLElement
  setPressed: (isPressed: boolean) => void
}

/** One for the page: only one listener asks. */
let isSliding = false

/** The browser inside the QQ app scrolls the page under a sliding finger, whatever its styles say. */
export function holdPageWhileSliding(): void {
  if (!isAndroidUserAgent() || !isQQBrowser()) return
  const hold = (event: TouchEvent) => {
    if (isSliding) event.preventDefault()
  }
  document.addEventListener('touchmove', hold, { passive: false })
}

/**
 * The listeners stay with the handle: the page no longer hears of a finger whose handle has left it,
 * because the program opened another screen.
 */
export function listenToHandle(handle: HTMLElement, slider: Slider): void {
  handle.addEventListener('touchstart', (event) => startTouch(slider, event), { passive: true })
  handle.addEventListener('touchmove', (event) => moveTouch(slider, event), { passive: true })
  handle.addEventListener('touchend', (event) => endTouch(slider, event))
  handle.addEventListener('touchcancel', (event) => endTouch(slider, event))
  handle.addEventListener('mousedown', (event) => dragWithMouse(slider, event))
}

/** Moves the handle at once; the next drawing puts it where the stored value lies. */
export const SLIDER_POINT = '--slider-point'
export const toPoint = (fraction: number): string => `${fraction * 100}%`

function startTouch(slider: Slider, { targetTouches }: TouchEvent): void {
  if (targetTouches.length > 1) return
  isSliding = true
  const attributes = enabledAttributes(slider)
  if (attributes) start(slider, attributes.value)
}

/** Tells of every move, also of those within one step. */
function moveTouch(slider: Slider, { targetTouches: [finger] }: TouchEvent): void {
  if (!finger || !enabledAttributes(slider)) return
  isSliding = true
  change(slider, stopUnder(slider, finger))
}

/** The handle follows whichever finger is left on it. */
function endTouch(slider: Slider, { targetTouches }: TouchEvent): void {
  if (targetTouches.length) return
  isSliding = false
  const attributes = enabledAttributes(slider)
  if (attributes) end(slider, attributes.value)
  else slider.setPressed(false)
}

/** Tells only of new values, and follows the mouse beyond the slider. */
function dragWithMouse(slider: Slider, press: MouseEvent): void {
  const attributes = enabledAttributes(slider)
  if (!attributes || isFromTouch(press)) return
  press.preventDefault()
  press.stopPropagation()
  let { value } = attributes
  start(slider, value)

  const move = (event: MouseEvent) => {
    const stop = stopUnder(slider, event)
    if (stop.value === value) return
    value = stop.value
    change(slider, stop)
  }
  document.addEventListener('mousemove', move)
  onMouseUp(() => {
    document.removeEventListener('mousemove', move)
    end(slider, value)
  })
}

function start({ id, setPressed }: Slider, value: number): void {
  setPressed(true)
  emitSliderWidgetStartToSlide(id, value)
  report(id, 'onSliderStartSlide', value)
}

function change({ id, element }: Slider, { value, fraction }: SliderStop): void {
  element.style.setProperty(SLIDER_POINT, toPoint(fraction))
  setSliderWidgetValue(id, value, false)
  emitSliderWidgetChange(id, value)
  // A handler that has set the value back to the one drawn last causes no new drawing.
  if (getSliderWidgetValue(id) === Math.round(value)) return
  element.style.setProperty(SLIDER_POINT, toPoint(fractionOf(attributesOf(id)!)))
}

function end({ id, setPressed }: Slider, value: number): void {
  setPressed(false)
  emitSliderWidgetEndToSlide(id, value)
  report(id, 'onSliderEndSlide', value)
}

const report = (widgetId: string, message: RuntimeMessageId, value: number) =>
  runtimeLog.playerWidgetLog({ widgetId, widgetType: 'SLIDER_WIDGET', message, values: { value } })

const attributesOf = (id: string) => getWidgetAttributes(id) as SliderAttributes | undefined

function enabledAttributes({ id }: Slider): SliderAttributes | undefined {
  const attributes = attributesOf(id)
  return attributes?.disabled ? undefined : attributes
}

function stopUnder({ id, element }: Slider, { clientX, clientY }: MouseEvent | Touch): SliderStop {
  const attributes = attributesOf(id)!
  const bar = element.getBoundingClientRect()
  const [offset, length] =
    attributes.direction === 'VERTICAL'
      ? [bar.bottom - clientY, bar.height]
      : [clientX - bar.left, bar.width]
  return length
    ? stopNear(offset, length, attributes)
    : { value: attributes.value, fraction: fractionOf(attributes) }
}
