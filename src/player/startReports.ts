import { startAnalytics } from '#base/analytics.ts'
import { startCrashReports } from '#base/crashReports.ts'
import { getDeviceId } from '#base/deviceId.ts'
import { whenIdle } from '#base/timing.ts'

/** Leaves the first screen its turn: what this loads is of no use to the user. */
export function startReports(): void {
  whenIdle(() => {
    // The phone has its id from the first start on, also when no request has asked for it yet.
    getDeviceId()
    void startCrashReports()
    void startAnalytics()
  })
}
