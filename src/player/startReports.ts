import { startAnalytics } from '#base/analytics.ts'
import { startCrashReports } from '#base/crashReports.ts'

/** Leaves the first screen its turn: what this loads is of no use to the user. */
export function startReports(): void {
  const whenIdle = window.requestIdleCallback ?? setTimeout
  whenIdle(() => {
    void startCrashReports()
    void startAnalytics()
  })
}
