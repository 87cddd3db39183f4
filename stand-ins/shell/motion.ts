import type { Reading } from '#player/device/sensorClass.ts'

import { install } from './install.ts'

// The phone lies on a table, with its top to the north.
let acceleration: Reading = { x: 0, y: 0, z: 9.81 }
let magneticField: Reading = { x: 0, y: 30, z: -40 }
let shaken = () => {}
// A web view with sensors of its own would keep them.
delete window.Accelerometer
delete window.Magnetometer

const watches = new Map<string, number>()
let watchCount = 0

install('navigator.accelerometer', {
  watchAcceleration: (read, _, { frequency }) => watch(() => read(acceleration), frequency),
  clearWatch: endWatch,
})

install('cordova.plugins.magnetometer', {
  watchReadings: (read) => watch(() => read(magneticField), 50),
  stop: endWatch,
})

install('shake', {
  startWatch(listener) {
    shaken = listener
  },
})

function watch(read: () => void, period: number): string {
  const id = String(++watchCount)
  watches.set(id, window.setInterval(read, period))
  return id
}

function endWatch(id: string): void {
  clearInterval(watches.get(id))
  watches.delete(id)
}

/** How the user holds the phone from now on. */
export function hold(readings: { acceleration?: Reading; magneticField?: Reading }): void {
  acceleration = readings.acceleration ?? acceleration
  magneticField = readings.magneticField ?? magneticField
}

export const shake = () => shaken()
