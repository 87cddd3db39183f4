/** One reading of a sensor along the phone's three axes. */
export interface Reading {
  x: number
  y: number
  z: number
}

/** Reports "reading" and keeps the latest one in its fields. Browsers have such classes, too. */
interface Sensor extends Readonly<Reading> {
  start(): void
  stop(): void
  addEventListener(event: string, listener: (value?: unknown) => void): void
}

export type SensorClass = new (options?: {
  frequency?: number
  referenceFrame?: 'device' | 'screen'
}) => Sensor

declare global {
  interface Window {
    /** The browser's own, the shell's or the emulator's. */
    Accelerometer?: SensorClass
    Magnetometer?: SensorClass
  }
}
