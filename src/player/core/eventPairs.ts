// Makers for the many pairs of functions that register for an event and raise it, such as onButtonPress
// and emitButtonPress. Each pair stands, under its own names, in the file of the thing that it is about.
import {
  addEventListener,
  emitEvent,
  emitEventAndWait,
  type EEventType,
  type EventHandler,
} from './eventBus.ts'

/** Registers for an event of the widget, screen or name that comes first. */
export const registersFor =
  (type: EEventType) =>
  (target: string, handler: EventHandler): void =>
    addEventListener(type, target, handler)

/** Registers for an event of one fixed target. */
export const registersAt =
  (type: EEventType, target: string) =>
  (handler: EventHandler): void =>
    addEventListener(type, target, handler)

/** Raises an event with exactly as many values as its handlers are promised. */
export const emits =
  <Values extends unknown[] = []>(type: EEventType, valueCount: Values['length'] = 0) =>
  (target: string, ...values: Values): void =>
    emitEvent(type, target, ...values.slice(0, valueCount))

export const emitsAt =
  <Values extends unknown[] = []>(
    type: EEventType,
    target: string,
    valueCount: Values['length'] = 0,
  ) =>
  (...values: Values): void =>
    emitEvent(type, target, ...values.slice(0, valueCount))

/** Positions on a screen are rounded up. */
export const emitsScreenPoint =
  (type: EEventType) =>
  (screenId: string, x: number, y: number): void =>
    emitEvent(type, screenId, Math.ceil(x), Math.ceil(y))

export interface Point {
  x: number
  y: number
}

/** Positions on a canvas go to the nearest whole number. */
export const emitsPoint =
  (type: EEventType) =>
  (id: string, point: Point): void =>
    emitEvent(type, id, Math.round(point.x), Math.round(point.y))

export const emitsPointAndWaits =
  (type: EEventType) =>
  (id: string, point: Point): Promise<void> =>
    emitEventAndWait(type, id, Math.round(point.x), Math.round(point.y))
