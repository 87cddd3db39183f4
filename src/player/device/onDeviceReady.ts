import { hookDeviceEvents } from './deviceEvents.ts'
import { PermissionHandler } from './plugins/permissionHandler.ts'
import { ShellAccelerometer, ShellMagnetometer } from './plugins/shellSensors.ts'

/** The shell's plugins are there. A web view that has sensors of its own keeps them. */
export function onDeviceReady(): void {
  window.Magnetometer ??= ShellMagnetometer
  window.Accelerometer ??= ShellAccelerometer
  hookDeviceEvents()
  window.permissionHandler = new PermissionHandler()
}
