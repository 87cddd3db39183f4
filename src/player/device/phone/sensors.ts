import { clampNumber } from '#base/numbers.ts'
import { WidgetValidator } from '#player/core/widgetValidator.ts'

import type { Reading, SensorClass } from '../sensorClass.ts'
import { orientationOf, type Orientation } from './orientation.ts'
import { openVolumeMeter, type VolumeMeter } from './volumeMeter.ts'

let magneticField: Reading = { x: 0, y: 0, z: 0 }
/** Gravity included. */
let acceleration: Reading = { x: 0, y: 0, z: 0 }
let orientation: Orientation = { azimuth: 0, pitch: 0, roll: 0 }

/** The player calls it once, when the program has begun: the sensors then run until the page ends. */
export function subscribeSensor(): void {
  if (typeof window === 'undefined') return
  watch(window.Magnetometer, { frequency: 60 }, ({ x, y, z }) => {
    magneticField = { x, y, z }
  })
  watch(window.Accelerometer, { referenceFrame: 'device' }, ({ x, y, z }) => {
    acceleration = { x, y, z }
    orientation = orientationOf(acceleration, magneticField) ?? orientation
  })
}

/** Programs of older works call it; the readings go on. */
export function unsubscribeSensor(): void {}

export const getGyroscopeGravityX = () => toHundredths(acceleration.x)
export const getGyroscopeGravityY = () => toHundredths(acceleration.y)
export const getGyroscopeGravityZ = () => toHundredths(acceleration.z)
export const getGyroscopeRotationX = () => toHundredths(orientation.pitch)
export const getGyroscopeRotationY = () => toHundredths(orientation.roll)
export const getGyroscopeRotationZ = () => toHundredths(orientation.azimuth)
export const getGyroscopeCompassValue = () => toHundredths(orientation.azimuth)

interface SoundDetection {
  started: Promise<void>
  /** Once the microphone is open. */
  meter?: VolumeMeter
}

let detection: SoundDetection | undefined

/** While one start waits for the user, others wait with it. */
export function startVolumeSensorDetection(): Promise<void> {
  detection ??= startDetection()
  return detection.started
}

export function stopVolumeSensorDetection(): void {
  detection?.meter?.stop()
  detection = undefined
}

/** From 0 to the given number, or -1 while nothing is measured. */
export function getVolumeSensorCurrentValue(max: number = 255): number {
  if (!detection?.meter) return -1
  const value = Math.round(((detection.meter.level + 160) * max) / 160)
  return clampNumber(value, 0, max)
}

function startDetection(): SoundDetection {
  const started = openVolumeMeter().then((meter) => {
    const isStopped = detection !== own
    if (isStopped) return meter?.stop()
    if (meter) {
      own.meter = meter
      return
    }
    detection = undefined
    WidgetValidator.log({ message: '未开启声音侦测权限，无法进行侦测' })
  })
  const own: SoundDetection = { started }
  return own
}

function watch(
  Class: SensorClass | undefined,
  options: ConstructorParameters<SensorClass>[0],
  read: (reading: Reading) => void,
): void {
  if (!Class) return
  try {
    const sensor = new Class(options)
    sensor.addEventListener('reading', () => read(sensor))
    sensor.start()
  } catch (error) {
    console.error(error)
  }
}

const toHundredths = (value: number) => Number(value.toFixed(2))
