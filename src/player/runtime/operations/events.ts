// Events of the app, of screens, and those that programs send to themselves.
import { emitEvent, emitEventAndWait, removeEventListener } from '#player/core/eventBus.ts'
import type { EventHandler } from '#player/core/eventBus.ts'
import {
  emits,
  emitsAt,
  emitsScreenPoint,
  registersAt,
  registersFor,
} from '#player/core/eventPairs.ts'
import { APP_TARGET, DEVICE_TARGET, RUNTIME_LOG_TARGET } from '#player/core/eventTargets.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import { AsyncScheduler } from '../scheduler.ts'

export const onRuntimeError = registersAt('ERROR', RUNTIME_LOG_TARGET)
export const emitRuntimeError = emitsAt<[info: object]>('ERROR', RUNTIME_LOG_TARGET, 1)

export const onDeviceShake = registersAt('SHAKE', DEVICE_TARGET)
export const offDeviceShake = (handler: EventHandler): void =>
  removeEventListener('SHAKE', DEVICE_TARGET, handler)
export const emitDeviceShake = emitsAt('SHAKE', DEVICE_TARGET)

export const onCustomEvent = registersFor('CUSTOM')

/** The short wait lets the program's own step end before its handlers start. */
export async function emitCustomEvent(name: string, ...args: unknown[]): Promise<void> {
  await AsyncScheduler.sleep()
  emitEvent('CUSTOM', name, ...args)
}

const MAX_AWAITED_EVENTS = 1000
let awaitedEvents = 0
let isOverflowLogged = false

/** Fails when handlers that wait for each other would go on for ever. */
export async function emitCustomEventAndWait(name: string): Promise<void> {
  if (awaitedEvents >= MAX_AWAITED_EVENTS) {
    if (!isOverflowLogged) WidgetValidator.log({ type: 'error', messageId: 'overflowStack' })
    isOverflowLogged = true
    // The mark keeps procedures that the failure leaves from logging it again.
    throw Object.assign(new Error('Maximum call stack size exceeded'), { handled: true })
  }
  awaitedEvents++
  try {
    await emitEventAndWait('CUSTOM', name)
  } finally {
    awaitedEvents--
    if (awaitedEvents === 0) isOverflowLogged = false
  }
}

export const onAppMount = registersAt('MOUNT', APP_TARGET)
export const emitAppMount = emitsAt('MOUNT', APP_TARGET)
export const onAppUnmount = registersAt('UNMOUNT', APP_TARGET)
export const emitAppUnmount = emitsAt('UNMOUNT', APP_TARGET)
export const onAppActive = registersAt('ACTIVE', APP_TARGET)
export const emitAppActive = emitsAt('ACTIVE', APP_TARGET)
export const onAppBackground = registersAt('BACKGROUND', APP_TARGET)
export const emitAppBackground = emitsAt('BACKGROUND', APP_TARGET)

export const onScreenMount = registersFor('MOUNT')
export const emitScreenMount = emits('MOUNT')
export const onScreenOpen = registersFor('SCREEN_OPEN')
export const emitScreenOpen = emits<[param: unknown]>('SCREEN_OPEN', 1)
export const onGyroscopePhoneShake = registersFor('SHAKE')
export const emitGyroscopePhoneShake = emits('SHAKE')

export const argsOnScreenPress = registersFor('PRESS')
export const emitScreenPress = emitsScreenPoint('PRESS')
/** An older block: its name says press, and it always ran on press-in. */
export const onScreenPress = registersFor('PRESS_IN')
export const argsOnScreenPressIn = registersFor('PRESS_IN')
export const emitScreenPressIn = emitsScreenPoint('PRESS_IN')
export const argsOnScreenPressOut = registersFor('PRESS_OUT')
export const emitScreenPressOut = emitsScreenPoint('PRESS_OUT')
export const argsOnScreenPressHold = registersFor('PRESS_HOLD')
export const emitScreenPressHoldAndWait = (screenId: string, x: number, y: number) =>
  emitEventAndWait('PRESS_HOLD', screenId, Math.ceil(x), Math.ceil(y))
