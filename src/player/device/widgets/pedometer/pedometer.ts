import { isNativeShell } from '#base/platform.ts'
import { shellPlugin, type StepCounterPlugin } from '#player/core/shellPlugins.ts'

/** The phone tells its user that it counts. */
const NOTIFICATION_TEXTS = {
  pedometerIsCountingText: '计步器正常计步',
  pedometerStepsToGoFormatText: '',
  pedometerYourProgressFormatText: '',
  pedometerGoalReachedFormatText: '',
}

const PERMISSION_REFUSED = 3

/** The phone's step counter. Outside the shell nothing happens, and nothing is called back. */
export const pedometer = {
  /** Tells the steps of the whole day. */
  start(counted: (steps: number) => void, unavailable: () => void, denied: () => void): void {
    askPlugin(
      'isStepCountingAvailable',
      (plugin, failed) =>
        plugin.isStepCountingAvailable((isAvailable) => {
          if (!isAvailable) unavailable()
        }, failed),
      unavailable,
    )
    const startUpdates = () =>
      askPlugin(
        'startStepper',
        (plugin, failed) =>
          plugin.startStepperUpdates(
            0,
            (update) => {
              if (typeof update === 'object' && update)
                counted((update as { steps_today: number }).steps_today)
            },
            failed,
            NOTIFICATION_TEXTS,
          ),
        (failure) => {
          if ((failure as { code?: unknown } | undefined)?.code === PERMISSION_REFUSED) denied()
        },
      )
    askPlugin(
      'requestPermission',
      (plugin, failed) =>
        plugin.requestPermission((isGranted) => (isGranted ? startUpdates() : denied()), failed),
      denied,
    )
  },

  stop: () =>
    askPlugin('stopStepperUpdates', (plugin, failed) =>
      plugin.stopStepperUpdates(() => {}, failed),
    ),

  /** Forgets all steps. */
  reset: (done: () => void) =>
    askPlugin('destroy', (plugin, failed) => plugin.destroy(done, failed)),
}

/** What fails is written to the console under the name of the question. */
function askPlugin(
  question: string,
  ask: (plugin: StepCounterPlugin, failed: (failure: unknown) => void) => void,
  whenFailed: (failure: unknown) => void = () => {},
): void {
  if (!isNativeShell()) return
  const failed = (failure: unknown) => {
    console.error(question, failure)
    whenFailed(failure)
  }
  try {
    ask(shellPlugin('stepper'), failed)
  } catch (failure) {
    failed(failure)
  }
}
