import { install, later } from './install.ts'
import { isRefused } from './permissions.ts'

/** The numbers called, and those shown on the dial page. */
export const calledNumbers: string[] = []
export const dialledNumbers: string[] = []

let report: (call: { state: string }) => void = () => {}

install('PhoneCallTrap', {
  onCall(listener) {
    report = listener
    later(report, { state: 'IDLE' })
  },
})

install('cordova.plugins.phonedialer', {
  call(phoneNumber, done, failed) {
    if (isRefused('CALL_PHONE')) return later(failed, 'no permission')
    calledNumbers.push(phoneNumber)
    later(done)
    later(report, { state: 'OFFHOOK' })
  },
  dial(phoneNumber, done) {
    dialledNumbers.push(phoneNumber)
    later(done)
  },
})

/** Somebody calls; the user answers; one of the two hangs up. */
export const ring = () => report({ state: 'RINGING' })
export const answerCall = () => report({ state: 'OFFHOOK' })
export const hangUp = () => report({ state: 'IDLE' })
