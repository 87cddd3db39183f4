// The reporter comes after the first screen. What fails before is kept for it.
import { detectEnvironment, releaseVersion, settings } from './settings.ts'

const earlyFailures: unknown[] = []

const keepFailure = (event: ErrorEvent | PromiseRejectionEvent) => {
  earlyFailures.push('reason' in event ? event.reason : event.error)
}

export function keepEarlyFailures(): void {
  if (!settings.crashReportAddress) return
  window.addEventListener('error', keepFailure)
  window.addEventListener('unhandledrejection', keepFailure)
}

type ReportedUser = { id: number | string; name: string } | null

let user: ReportedUser = null
let tellUser: (user: ReportedUser) => void = () => {}

/** Who meets the crashes; null for a guest. */
export function setCrashReportUser(current: ReportedUser): void {
  user = current
  tellUser(user)
}

/** From now on every uncaught failure of the page is reported. Never rejects. */
export async function startCrashReports(): Promise<void> {
  if (!settings.crashReportAddress) return
  try {
    const { browserTracingIntegration, captureException, getDefaultIntegrations, init, setUser } =
      await import('@sentry/browser')
    init({
      dsn: settings.crashReportAddress,
      release: releaseVersion,
      environment: detectEnvironment(),
      // This integration would wrap every timer and listener of the running program.
      defaultIntegrations: getDefaultIntegrations({}).filter(
        ({ name }) => name !== 'BrowserApiErrors',
      ),
      integrations: [browserTracingIntegration()],
      tracesSampleRate: 1,
      // Programs ask strangers by way of the page's own origin: these needn't hear of our reports.
      tracePropagationTargets: [],
      // Addresses may hold the keys of the work's author.
      dataCollection: { urlQueryParams: false },
    })
    tellUser = setUser
    tellUser(user)
    window.removeEventListener('error', keepFailure)
    window.removeEventListener('unhandledrejection', keepFailure)
    earlyFailures.splice(0).forEach((failure) => captureException(failure))
  } catch (error) {
    console.error('crash reports error', error)
  }
}
