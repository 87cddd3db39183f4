import type { Reading } from '../sensorClass.ts'

/** Angles in degrees. The azimuth goes from 0, north, to 360. */
export interface Orientation {
  azimuth: number
  pitch: number
  roll: number
}

/** Below this squared length of the acceleration the phone is falling. */
const FREE_FALL = 0.0981 * 9.81
const WEAK_FIELD = 0.1

/** Nothing when the two say nothing about how the phone is held. */
export function orientationOf(gravity: Reading, field: Reading): Orientation | undefined {
  if (dot(gravity, gravity) < FREE_FALL) return undefined
  const east = cross(field, gravity)
  if (length(east) < WEAK_FIELD) return undefined
  const h = normal(east)
  const a = normal(gravity)
  const m = cross(a, h)
  const azimuth = degrees(Math.atan2(h.y, m.y))
  return {
    azimuth: azimuth < 0 ? azimuth + 360 : azimuth,
    pitch: degrees(Math.asin(-a.y)),
    roll: degrees(Math.atan2(-a.x, a.z)),
  }
}

const dot = (a: Reading, b: Reading) => a.x * b.x + a.y * b.y + a.z * b.z
const length = (a: Reading) => Math.sqrt(dot(a, a))

function normal({ x, y, z }: Reading): Reading {
  const size = length({ x, y, z })
  return { x: x / size, y: y / size, z: z / size }
}

const cross = (a: Reading, b: Reading): Reading => ({
  x: a.y * b.z - a.z * b.y,
  y: a.z * b.x - a.x * b.z,
  z: a.x * b.y - a.y * b.x,
})

const degrees = (radians: number) => (radians * 180) / Math.PI || 0
