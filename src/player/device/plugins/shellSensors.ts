import { SimpleEmitter } from '#base/simpleEmitter.ts'
import { shellPlugin } from '#player/core/shellPlugins.ts'

import type { Reading, SensorClass } from '../sensorClass.ts'

type Listen = (read: (reading: Reading) => void, failed: (failure: unknown) => void) => unknown

/** The plugins' id of a watch ends it. */
const shellSensor = (watch: Listen, endWatch: (id: any) => void): SensorClass =>
  class ShellSensor extends SimpleEmitter {
    x = 0
    y = 0
    z = 0
    #watch: { id: unknown } | undefined

    start(): void {
      if (this.#watch) return
      const read = (reading: Reading) => {
        this.x = reading.x
        this.y = reading.y
        this.z = reading.z
        this.emit('reading', { reading })
      }
      this.#watch = { id: watch(read, (failure) => this.emit('error', failure)) }
    }

    stop(): void {
      if (this.#watch) endWatch(this.#watch.id)
      this.#watch = undefined
    }
  }

export const ShellMagnetometer = shellSensor(
  (read, failed) => shellPlugin('cordova.plugins.magnetometer').watchReadings(read, failed),
  (id) => shellPlugin('cordova.plugins.magnetometer').stop(id),
)

export const ShellAccelerometer = shellSensor(
  (read, failed) =>
    shellPlugin('navigator.accelerometer').watchAcceleration(read, failed, { frequency: 100 }),
  (id) => shellPlugin('navigator.accelerometer').clearWatch(id),
)
