import { install, later } from './install.ts'

const phone = { hasStepCounter: true, isCountingAllowed: true, stepsToday: 0 }

let report: ((update: unknown) => void) | undefined

install('stepper', {
  isStepCountingAvailable: (answered) => later(answered, phone.hasStepCounter),
  requestPermission: (answered) => later(answered, phone.isCountingAllowed),
  startStepperUpdates(_, counted) {
    report = counted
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
