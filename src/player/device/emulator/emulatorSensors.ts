// The page around the preview tilts, turns and shakes the emulated phone.
import { SimpleEmitter } from '#base/simpleEmitter.ts'
import { emitDeviceShake } from '#player/runtime/operations/events.ts'

import type { Reading, SensorClass } from '../sensorClass.ts'
import { EmulatorBridge } from './emulatorBridge.ts'

let emulatedAcceleration: Reading = { x: 0, y: 0, z: 0 }
let emulatedMagneticField: Reading = { x: 0, y: -50, z: 0 }

/** From here on the page around the preview is heard, whether or not the work uses the emulator. */
export function attachEmulatorFeeds(): void {
  const bridge = EmulatorBridge.instance
  bridge.addEventListener('accelerometerUpdate', (reading) => {
    emulatedAcceleration = reading
  })
  bridge.addEventListener('magnetometerUpdate', (reading) => {
    emulatedMagneticField = reading
  })
}

/** Puts emulated sensors in the place of the page's own. */
export function openEmulatorSensors(): void {
  window.Accelerometer = emulatedSensor(() => emulatedAcceleration)
  window.Magnetometer = emulatedSensor(() => emulatedMagneticField)
  EmulatorBridge.instance.emitToParent('ready')
  EmulatorBridge.instance.addEventListener('shake', emitDeviceShake)
}

const emulatedSensor = (read: () => Reading): SensorClass =>
  class EmulatedSensor extends SimpleEmitter<void> {
    readonly #options: { frequency?: number }
    #timer: number | undefined

    constructor(options: { frequency?: number } = {}) {
      super()
      this.#options = options
    }

    get x() {
      return read().x
    }

    get y() {
      return read().y
    }

    get z() {
      return read().z
    }

    start(): void {
      if (this.#timer !== undefined) throw new Error('Already started')
      // Here the frequency is the time between two readings.
      this.#timer = window.setInterval(() => this.emit('reading'), this.#options.frequency || 60)
    }

    stop(): void {
      clearInterval(this.#timer)
      this.#timer = undefined
    }
  }
