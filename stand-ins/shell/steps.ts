import { install, later } from './install.ts'

const phone = {
  hasStepCounter: true,
  isCountingAllowed: true,
  /** What the counter fails with when it is to start. */
  startFailure: undefined as { code: number } | undefined,
  isBroken: false,
  stepsToday: 0,
}

let report: ((update: unknown) => void) | undefined

install('stepper', {
  isStepCountingAvailable: (answered, failed) =>
    phone.isBroken ? later(failed, 'broken') : later(answered, phone.hasStepCounter),
  requestPermission: (answered, failed) =>
    phone.isBroken ? later(failed, 'broken') : later(answered, phone.isCountingAllowed),
  startStepperUpdates(_, counted, failed) {
    if (phone.startFailure) later(failed, phone.startFailure)
    else report = counted
  },
  stopStepperUpdates(done) {
    report = undefined
    if (done) later(done)
  },
  destroy(done) {
    report = undefined
    phone.stepsToday = 0
    later(done)
  },
})

/** Before a program starts to count. */
export const setStepCounter = (changes: Partial<typeof phone>) => Object.assign(phone, changes)

export const isCountingSteps = () => report !== undefined

export function walk(steps: number): void {
  phone.stepsToday += steps
  report?.({ steps_today: phone.stepsToday })
}
